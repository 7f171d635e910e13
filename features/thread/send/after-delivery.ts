import { resumeLiveNotifications } from "#client/notifications/live-notifications.ts";
import type { UnsentSend } from "#client/outbox/unsent-send.ts";
import { currentSession, isSessionCurrent } from "#client/session/note-session.ts";
import { loadSessionToken } from "#client/session/session.ts";
import { t } from "#i18n/t.ts";
import { openChat } from "#ui/frame/open-chat.ts";
import { isWindowOpen } from "../history/reading-place.ts";
import type { ThreadSendOptions } from "./types.ts";

interface Screen extends Pick<
  ThreadSendOptions,
  "threadKey" | "history" | "isCurrentTarget" | "refresh" | "cancelFocusPrompt"
> {
  /** Says where the message went, for someone who stays. */
  showSentTo: (group: SentTo) => void;
}

export interface SentTo {
  groupId: string;
  name: string;
}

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
  if (originThreadKey !== screen.threadKey) return;

  if (reroutedToGroup && groupTarget) {
    const group = { groupId: groupTarget, name: payload.plan.rerouteGroupName ?? t("Group") };
    if (isFocused && !isWriting) openChat(group);
    else screen.showSentTo(group);
  } else if (
    isFocused &&
    screen.isCurrentTarget(botTarget, groupTarget) &&
    !isWindowOpen(screen.history)
  ) {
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
