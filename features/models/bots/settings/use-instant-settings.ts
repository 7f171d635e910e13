import { useState } from "react";
import { rpc } from "#client/api/rpc.ts";
import { errorText } from "#client/errors/error-text.ts";
import { notifyChatNews } from "#client/stores/chat-news.ts";
import type { Bot } from "#contract/bots/bot.ts";
import { useI18n } from "#i18n/t.ts";
import { createQueuedSave } from "#ui/saving/queued-save.ts";
import type { BotChanges } from "./working-copy.ts";

/** The settings that are stored as soon as they change. They start from the first `bot` given. */
export function useInstantSettings(bot: Bot, showError: (text: string) => void) {
  const { t } = useI18n();
  const botId = bot.id;
  const save = (changes: BotChanges) => rpc("bots/update", { botId, ...changes });
  const fail = (failure: unknown) => showError(errorText(failure));
  const failPermission = (failure: unknown) =>
    showError(errorText(failure, t("Could not save bot")));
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
      failPermission,
    ),
    managesBots: useSavedAtOnce(
      bot.fleetManagement ?? false,
      (fleetManagement) => save({ fleetManagement }),
      failPermission,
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
    createQueuedSave(initial, { save, onChange, onError, onSaved: () => notifyChatNews() }),
  );
  return { value, update, flush };
}
