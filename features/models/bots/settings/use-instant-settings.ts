import { useState } from "react";
import { type BotChanges, updateBot } from "#client/chats/chat-operations.ts";
import type { Bot } from "#contract/bots/bot.ts";
import { useI18n } from "#i18n/t.ts";
import type { Action } from "#ui/hooks/use-action.ts";
import { createQueuedSave } from "#ui/saving/queued-save.ts";

/** The settings that are stored as soon as they change. They start from the first `bot` given. */
export function useInstantSettings(bot: Bot, tell: Action["tell"]) {
  const { t } = useI18n();
  const save = (changes: BotChanges) => updateBot(bot, changes);
  const fail = (failure: unknown) => tell(failure, { fallback: t("Could not save bot") });
  return {
    name: useSavedAtOnce(bot.name, (name) => save({ name }), fail),
    title: useSavedAtOnce(bot.title, (title) => save({ title }), fail),
    notify: useSavedAtOnce(
      bot.notifyOnFinish ?? true,
      (notifyOnFinish) => save({ notifyOnFinish }),
      fail,
    ),
    crossSpace: useSavedAtOnce(
      bot.crossSpaceCommunication ?? false,
      (crossSpaceCommunication) => save({ crossSpaceCommunication }),
      fail,
    ),
    managesBots: useSavedAtOnce(
      bot.fleetManagement ?? false,
      (fleetManagement) => save({ fleetManagement }),
      fail,
    ),
  };
}

function useSavedAtOnce<Value>(
  initial: Value,
  save: (value: Value) => Promise<unknown>,
  onError: (failure: unknown) => void,
) {
  const [value, onChange] = useState(initial);
  const [{ update, flush }] = useState(() =>
    createQueuedSave(initial, { save, onChange, onError }),
  );
  return { value, update, flush };
}
