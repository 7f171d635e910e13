import { useState } from "react";
import { captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc } from "#client/api/rpc.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import { notifyChatNews } from "#client/stores/chat-news.ts";
import type { Bot } from "#contract/bots/bot.ts";
import { useI18n } from "#i18n/t.ts";
import type { Action } from "#ui/hooks/use-action.ts";
import { createQueuedSave } from "#ui/saving/queued-save.ts";
import type { BotChanges } from "./working-copy.ts";

/** The settings that are stored as soon as they change. They start from the first `bot` given. */
export function useInstantSettings(bot: Bot, tell: Action["tell"]) {
  const { t } = useI18n();
  const botId = bot.id;
  const [spaceId] = useState(selectedSpaceId);
  // One that had to wait for another is sent when the person may be in another space already.
  const save = async (changes: BotChanges) =>
    rpc(
      "bots/update",
      { botId, ...changes },
      { requestContext: await captureApiRequestContext(spaceId) },
    );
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
    createQueuedSave(initial, { save, onChange, onError, onSaved: () => notifyChatNews() }),
  );
  return { value, update, flush };
}
