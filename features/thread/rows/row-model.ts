/*
 * Builds the model that one message's row is drawn from. `messageRowModel` combines the message
 * with what its thread knows, mostly by looking up the message's id in the thread's sets and maps.
 * The helpers below it work out what needs more than a lookup: whether a question can be answered,
 * whom a reply quotes, how peer replies are folded, and which bot and label go with a live reply.
 */
import { backgroundTaskTitle } from "#features/messages/presentation/background-tasks.ts";
import { previewMessageText } from "#features/messages/presentation/preview-text.ts";
import { isActive, isRunWaitingOnUser } from "#shared/runs/run-status.ts";
import { isLiveReply } from "#shared/thread/live-messages.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import type { MessageRowModel } from "../types.ts";
import { speakerName } from "./speaker-name.ts";
import type { RowThread } from "./use-row-thread.ts";

/** For the rows of the pinned page. */
export type RowOptions = Partial<Pick<MessageRowModel, "enableJump" | "index" | "onHeight">> & {
  /** The message that the reader has jumped to. */
  isFound?: boolean;
};

export function messageRowModel(
  thread: RowThread,
  message: LoadedMessage,
  { enableJump = false, index = 0, onHeight, isFound = false }: RowOptions = {},
): MessageRowModel {
  const { id, blocks, runId } = message;
  const { botId, groupId, members, inGroup, readOnly } = thread;
  // A row without such a block gets no task map, so that a change in some task doesn't alter its
  // model.
  const tellsOfTask = blocks.some(({ kind }) => kind === "background_task");
  return {
    message,
    actions: thread.rowActions,
    botId,
    groupId,
    bubbleBotId: botId ?? (inGroup ? members?.[0]?.botId : undefined) ?? "",
    botName: speakerName(thread, message.botId, thread.t),
    showBotSenderName: thread.showBotSenderName,
    bots: thread.mentionBots,
    members,
    readOnly,
    onCall: thread.onCall,
    inGroup,
    userBubble: thread.userBubble,
    appMentionTargets: thread.appMentionTargets,
    canAnswer: canAnswer(thread, message),
    canDismiss: thread.dismissable.has(id),
    highlighted: id === thread.highlightedMessageId,
    separator: thread.separators.has(id),
    unreadDivider: id === thread.dividerId,
    markedUnread: id === thread.markedUnreadMessageId,
    ...repliedMessage(thread, message),
    waitingForUser: thread.runs.some((run) => run.id === runId && isRunWaitingOnUser(run.status)),
    messageReactions: thread.reactions.get(id),
    mentions: thread.mentions.get(id),
    peerReplies: peerReplies(thread, id),
    ...activityBot(thread, message),
    liveLabel: liveLabel(thread, message),
    backgroundTasks: tellsOfTask ? thread.backgroundTasks : undefined,
    isTabStop: id === thread.newestId || isFound,
    enableJump,
    index,
    onHeight,
  };
}

/** A saved thread knows of no runs, and a question comes a moment before its run waits. */
function canAnswer(thread: RowThread, { id, runId, blocks }: LoadedMessage): boolean | undefined {
  // There are three answers: true for a question that can be answered now, false where there is
  // none or its run is over, and undefined while that is still open.
  const { readOnly, answerable, hasRuns, runs } = thread;
  if (!readOnly && answerable.has(id)) return true;
  if (!blocks.some(({ kind }) => kind === "ask")) return false;
  // Without word of the runs, a missing run proves nothing, so the question counts as one that may
  // still wait. Once they are known, its own run has to be active.
  const mayWait = !hasRuns || runs.some((run) => run.id === runId && isActive(run.status));
  return mayWait ? undefined : false;
}

function repliedMessage(thread: RowThread, { replyToMessageId, replyPreview }: LoadedMessage) {
  if (!replyToMessageId) return {};
  const { t } = thread;
  // The map holds only loaded messages. For a reply to an older one, the author comes from the
  // preview alone and the fallback text stays undefined.
  const replied = thread.repliedTo.get(replyToMessageId);
  const replyFallbackText = replied && previewMessageText(replied, t);
  if ((replyPreview?.role ?? replied?.role) === "user") {
    return { replyAuthor: t("You"), replyFallbackText };
  }
  const botId = replyPreview?.botId ?? replied?.botId;
  return { replyAuthor: speakerName(thread, botId, t), replyFallbackText };
}

function peerReplies({ peerMarkers, expandedPeerMarkers }: RowThread, id: string) {
  // Undefined means that no replies are folded under this message, which differs from "collapsed",
  // where there are some to show.
  if (!peerMarkers.has(id)) return undefined;
  return expandedPeerMarkers.has(id) ? "expanded" : "collapsed";
}

/** The bot at work, beside the reply that it is writing. */
function activityBot(thread: RowThread, message: LoadedMessage) {
  const { inGroup, members, currentBot, runs } = thread;
  // In a group nothing is returned here, whatever the message.
  const isShown = !inGroup && message.role === "bot" && isLiveReply(message);
  const botId = isShown ? (message.botId ?? thread.botId) : undefined;
  if (!botId) return {};
  const member = members?.find((each) => each.botId === botId);
  // `currentBot` lends its looks only if it is the very bot that writes. Otherwise colour and
  // avatar stay undefined, while the id is still given.
  const bot = member ?? (currentBot?.id === botId ? currentBot : undefined);
  // The first run of this bot decides on the status. `runs` lists the active ones ahead of the
  // thread's latest, so an ended run doesn't hide one at work.
  return {
    activityBotId: botId,
    activityColor: bot?.color,
    activityAvatarSet: bot?.avatarSet,
    activityStatus: runs.find((run) => run.botId === botId)?.status ?? thread.currentBotStatus,
  };
}

function liveLabel({ runs, t }: RowThread, message: LoadedMessage): string | undefined {
  if (!isLiveReply(message)) return undefined;
  // The title comes from the run that this reply belongs to, and without a title there is no
  // label.
  const title = backgroundTaskTitle(runs.find(({ id }) => id === message.runId));
  return title && t("Background task · {title}", { title });
}
