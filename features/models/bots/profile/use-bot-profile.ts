/*
 * Loads a bot and lets its notification switch change before the save is answered. Each load that
 * isn't aborted hands its value to the queue of `useQueuedSave`, which decides what to show.
 */
import { rpc } from "#client/api/rpc.ts";
import { updateBot } from "#client/chats/chat-operations.ts";
import { showFailure } from "#client/errors/show-failure.ts";
import { useI18n } from "#i18n/t.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { useQueuedSave } from "#ui/saving/use-queued-save.ts";

/** The bot, loaded at each focus, and its notification switch. For one bot id only. */
export function useBotProfile(botId: string) {
  const { t } = useI18n();
  const notify = useQueuedSave(`${botId} notify`, true, {
    // `bot` is declared below, but is read only when a save runs. Before the first answer the id
    // alone stands in.
    save: (notifyOnFinish) => updateBot(bot ?? { id: botId }, { notifyOnFinish }),
    onError: (failure) => showFailure(t("Could not update notifications"), failure),
  });
  const { data: bot } = useLoad(
    async (signal) => {
      // Taken before the request goes out, so that a save begun meanwhile can outweigh the older
      // answer.
      const takeNotify = notify.expectLoaded();
      const answer = await rpc("bots/get", { botId }, { signal });
      if (!signal.aborted) takeNotify(answer.notifyOnFinish);
      return answer;
    },
    { enabled: botId !== "" },
  );
  return { bot, notify: notify.value, setNotify: notify.update };
}
