import { resumeLiveNotifications } from "#client/notifications/live-notifications.ts";
import type { UnsentSend } from "#client/outbox/unsent-send.ts";
import { currentSession, isSessionCurrent } from "#client/session/note-session.ts";
import { loadSessionToken } from "#client/session/session.ts";
import { t } from "#i18n/t.ts";
import { openChat } from "#ui/frame/open-chat.ts";
import { isWindowOpen } from "../history/reading-place.ts";
import type { ThreadSendOptions } from "./types.ts";

type Screen = Pick<
  ThreadSendOptions,
  "threadKey" | "history" | "isCurrentTarget" | "refresh" | "cancelFocusPrompt"
>;

/** The server has accepted a message, which another chat may have sent. */
export function afterDelivery(
  { payload }: UnsentSend,
  screen: Screen,
  isFocused: boolean,
  isWriting: boolean,
): void {
  const { initialBotTarget, originThreadKey, reroutedToGroup, botTarget, groupTarget } = payload;
  if (initialBotTarget) screen.cancelFocusPrompt(initialBotTarget);
  resumeNotifications().catch(() => {});
  if (originThreadKey !== screen.threadKey || !isFocused) return;

  if (reroutedToGroup && groupTarget) {
    const name = payload.plan.rerouteGroupName ?? t("Group");
    if (!isWriting) openChat({ groupId: groupTarget, name });
  } else if (screen.isCurrentTarget(botTarget, groupTarget) && !isWindowOpen(screen.history)) {
    screen.refresh().catch(() => {}); // the stream brings the message too
  }
}

/** The reply may come when the app is no longer in front. */
async function resumeNotifications() {
  const session = currentSession();
  const token = await loadSessionToken();
  if (!isSessionCurrent(session)) return;
  await resumeLiveNotifications(session.apiBase, token, session.selectionId ?? "");
}
