import { useRef, useState } from "react";
import { rpc } from "#client/api/rpc.ts";
import { updateBot } from "#client/chats/chat-operations.ts";
import { errorText } from "#client/errors/error-text.ts";
import { useI18n } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { useLoad } from "#ui/hooks/use-load.ts";
import { createQueuedSave, type QueuedSave } from "#ui/saving/queued-save.ts";

/** The bot, loaded at each focus, and its notification switch. For one bot id only. */
export function useBotProfile(botId: string) {
  const { t } = useI18n();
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
        save: (notifyOnFinish) => updateBot(bot, { notifyOnFinish }),
        onChange: showNotify,
        onSavingChange() {
          saveCount.current += 1;
        },
        onError: (failure) =>
          showAlert(t("Could not update notifications"), errorText(failure, t("Try again."))),
      });
    saver.current.update(value);
  }

  return { bot, notify, setNotify };
}
