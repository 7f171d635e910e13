import { useRef, useState } from "react";
import { captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc } from "#client/api/rpc.ts";
import { errorText } from "#client/errors/error-text.ts";
import { afterChatNotifyChange } from "#client/notifications/live-notifications.ts";
import { currentApiBase } from "#client/session/server.ts";
import { loadSessionToken } from "#client/session/session.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import { useI18n } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { useLoad } from "#ui/hooks/use-load.ts";
import { createQueuedSave, type QueuedSave } from "#ui/saving/queued-save.ts";

/** The bot, loaded at each focus, and its notification switch. For one bot id only. */
export function useBotProfile(botId: string) {
  const { t } = useI18n();
  const [spaceId] = useState(selectedSpaceId);
  const [notify, showNotify] = useState(true);
  const saver = useRef<QueuedSave<boolean>>(undefined);
  /** Counts the starts and the ends of saves, so it is odd during one. */
  const saveCount = useRef(0);

  const { data: bot } = useLoad(
    async (signal) => {
      const noted = saveCount.current;
      const answer = await rpc("bots/get", { botId }, { signal });
      // An answer that overlapped a save may hold the value from before it.
      const overlapsSave = noted % 2 === 1 || noted !== saveCount.current;
      if (!signal.aborted && !overlapsSave) {
        saver.current?.reset(answer.notifyOnFinish);
        showNotify(answer.notifyOnFinish);
      }
      return answer;
    },
    { enabled: botId !== "" },
  );

  function setNotify(value: boolean) {
    if (!bot) return;
    saver.current =
      saver.current ??
      createQueuedSave(notify, {
        save: async (notifyOnFinish) =>
          rpc(
            "bots/update",
            { botId, notifyOnFinish },
            { requestContext: await captureApiRequestContext(spaceId) },
          ),
        onChange: showNotify,
        onSavingChange() {
          saveCount.current += 1;
        },
        onSaved: (saved) => tellNotifications(bot.threadId, saved).catch(() => {}),
        onError: (failure) =>
          showAlert(t("Could not update notifications"), errorText(failure, t("Try again."))),
      });
    saver.current.update(value);
  }

  return { bot, notify, setNotify };
}

async function tellNotifications(threadId: string, notify: boolean) {
  const token = await loadSessionToken();
  await afterChatNotifyChange(currentApiBase(), token, selectedSpaceId() ?? "", {
    threadId,
    notify,
  });
}
