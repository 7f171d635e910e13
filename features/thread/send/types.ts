import type { ThreadFeedback } from "#client/outbox/thread-feedback.ts";
import type { Bot } from "#contract/bots/bot.ts";
import type { LoadedMessage, LoadedThread } from "#shared/thread/loaded-thread.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import type { ThreadAttachments } from "../attachments/use-thread-attachments.ts";
import type { ScrollCommand } from "../history/scrolled-list.ts";
import type { Cell, ThreadHistory } from "../history/types.ts";
import type { ThreadListScroll } from "../scroll/types.ts";

/** Everything that acting on a thread needs of its screen. */
export interface ThreadSendOptions extends ThreadTarget {
  readOnly: boolean;
  /** The group's id, else the bot's. */
  threadKey: string | undefined;
  /** No message is left in it, or none has been written yet. */
  isThreadEmpty: boolean;
  history: Pick<ThreadHistory, "pinnedAroundRef">;
  scroll: Pick<ThreadListScroll, "behavior">;
  feedback: Pick<ThreadFeedback, "sendAttempt" | "send" | "setError">;
  attachments: Pick<
    ThreadAttachments,
    "pendingAttachments" | "setPendingAttachments" | "setAttachmentNotice"
  >;
  mentionBotsRef: Cell<readonly Pick<Bot, "id" | "name">[]>;
  /** Whether the screen still shows this chat. */
  isCurrentTarget: (botId: string | undefined, groupId: string | undefined) => boolean;
  refresh: () => Promise<LoadedThread | undefined>;
  /** Leads to the newest end by this way of scrolling. */
  showLatest: (command: ScrollCommand) => void;
  /** Takes the line above the unread messages away. */
  markCaughtUp: () => void;
  /** Puts the bot's chat in the place of this one. */
  openBotChat: (bot: { id: string; name: string }, isRinging: boolean) => void;
  /** The bot has heard from the person and needn't ask them what they are working on. */
  cancelFocusPrompt: (botId: string) => void;
}

/** What the next message answers. */
export interface ReplyState {
  replyTarget: LoadedMessage | null;
  setReplyTarget: (message: LoadedMessage | null) => void;
  /** The part of that message which is quoted. */
  replyQuote: string | null;
  setReplyQuote: (quote: string | null) => void;
  /** The message of which a part is being chosen. */
  quoteTarget: LoadedMessage | null;
  setQuoteTarget: (message: LoadedMessage | null) => void;
}
