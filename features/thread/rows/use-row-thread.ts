import { useMemo } from "react";
import type { GroupMember } from "#contract/bots/member.ts";
import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import type { MessageReaction } from "#contract/reactions.ts";
import { backgroundTaskViews } from "#features/messages/presentation/background-tasks.ts";
import type { BackgroundTaskView, KnownBot } from "#features/messages/types.ts";
import { type Translate, useI18n } from "#i18n/t.ts";
import type { LoadedMessage, LoadedRun, LoadedThread } from "#shared/thread/loaded-thread.ts";
import type { PeerFold } from "#shared/thread/peer-replies.ts";
import { timeSeparatorIds, unreadDividerMessageId } from "#shared/thread/transcript.ts";
import { answerableAskMessageIds, dismissableAskMessageIds } from "#shared/thread/waiting-asks.ts";
import {
  isSameList,
  isSameRecord,
  keepEntries,
  keepRecord,
  keepRecords,
  keepIds,
  useKept,
} from "#ui/hooks/keep.ts";
import type { MessageRowModel, ThreadRowActions } from "../types.ts";
import { knownBots } from "./known-bots.ts";

type Reactions = ReadonlyMap<MessageReaction, number>;

/** The messages of a thread as they are to be shown. */
interface RowTranscript {
  showBotSenderName: boolean;
  peerTranscript: Pick<PeerFold, "folded">;
  reactionView: {
    /** Oldest first. */
    visibleMessages: LoadedMessage[];
    /** Both by the id of their message. */
    reactions: ReadonlyMap<string, Reactions>;
    mentions: ReadonlyMap<string, MessageBlockOf<"child_bot">[]>;
  };
  expandedPeerMarkers: ReadonlySet<string>;
}

/** What rows take over from their screen as it is. */
interface GivenToRows extends Pick<
  MessageRowModel,
  "botId" | "groupId" | "readOnly" | "onCall" | "inGroup" | "userBubble" | "appMentionTargets"
> {
  rowActions: ThreadRowActions;
  /** The thread's title. */
  displayName: string;
  mentionBots: KnownBot[];
  /** Of a thread with one bot. */
  currentBot?: KnownBot | undefined;
  currentBotStatus?: string | undefined;
  markedUnreadMessageId?: string | null | undefined;
  highlightedMessageId?: string | null | undefined;
}

export interface ThreadRowsInput extends GivenToRows {
  snap: LoadedThread | null | undefined;
  userId: string | undefined;
  transcript: RowTranscript;
  /** Up to where the thread was read when this visit began. */
  readSeq: number | null;
}

/** All that the rows of a thread show besides their own messages. */
export interface RowThread
  extends GivenToRows, Pick<MessageRowModel, "members" | "showBotSenderName"> {
  runs: readonly LoadedRun[];
  /** The server has told of them. */
  hasRuns: boolean;
  answerable: ReadonlySet<string>;
  dismissable: ReadonlySet<string>;
  separators: ReadonlySet<string>;
  dividerId: string | null;
  /** The newest message that is no part of a voice chat. */
  newestId: string | undefined;
  /** The messages that others reply to, by their own ids. */
  repliedTo: ReadonlyMap<string, LoadedMessage>;
  reactions: ReadonlyMap<string, Reactions>;
  mentions: ReadonlyMap<string, MessageBlockOf<"child_bot">[]>;
  /** Messages between bots under which replies are folded. */
  peerMarkers: ReadonlySet<string>;
  /** Those of them that show the replies. */
  expandedPeerMarkers: ReadonlySet<string>;
  backgroundTasks: ReadonlyMap<string, BackgroundTaskView>;
  t: Translate;
}

const noMessages: LoadedMessage[] = [];

/** Stays the same object until something changes that rows show: a growing reply isn't that. */
export function useRowThread(input: ThreadRowsInput, newestId: string | undefined): RowThread {
  const { snap, userId, transcript, readSeq, ...given } = input;
  const { peerTranscript, expandedPeerMarkers, showBotSenderName } = transcript;
  const { visibleMessages, reactions, mentions } = transcript.reactionView;
  const { messages = noMessages, olderCursor = null } = snap ?? {};
  const { t } = useI18n();

  const userBubble = useKept(given.userBubble, keepRecord);
  const members = useKept(snap?.members?.map(withoutStatus), keepRecords);
  const bots = knownBots(given.mentionBots, given.groupId ?? given.botId);
  const mentionBots = useKept(bots.map(looks), keepRecords);
  const runs = useKept(runsOf(snap), keepRecords);
  const dividerId = useMemo(
    () => unreadDividerMessageId(visibleMessages, readSeq, olderCursor),
    [visibleMessages, readSeq, olderCursor],
  );
  const answerable = useMemo(() => answerableAskMessageIds(snap), [snap]);
  const dismissable = useMemo(() => dismissableAskMessageIds(snap, userId), [snap, userId]);
  const dated = useKept(visibleMessages, keepDated);
  const separators = useMemo(() => timeSeparatorIds(dated), [dated]);
  const repliedTo = useMemo(() => repliedMessages(messages), [messages]);
  const peerMarkers = useMemo(() => new Set(peerTranscript.folded.keys()), [peerTranscript]);
  const backgroundTasks = useMemo(() => taskViews(messages, runs), [messages, runs]);

  const thread: RowThread = {
    ...given,
    userBubble,
    members,
    mentionBots,
    showBotSenderName,
    runs,
    hasRuns: snap?.cursor !== undefined,
    answerable: useKept(answerable, keepIds),
    dismissable: useKept(dismissable, keepIds),
    separators: useKept(separators, keepIds),
    dividerId,
    newestId,
    repliedTo: useKept(repliedTo, keepMessages),
    reactions: useKept(reactions, keepCounts),
    mentions: useKept(mentions, keepBots),
    peerMarkers: useKept(peerMarkers, keepIds),
    expandedPeerMarkers,
    backgroundTasks: useKept(backgroundTasks, keepTasks),
    t,
  };
  return useKept(thread, keepRecord);
}

// Rows show who a bot is. What it is doing changes with every run.
const withoutStatus = ({ status, ...member }: GroupMember): GroupMember => member;
const looks = ({ id, name, color, avatarSet }: KnownBot) => ({ id, name, color, avatarSet });

/** The reply that grows keeps its place and its time, and all times are slow to compare. */
function keepDated(last: LoadedMessage[], next: LoadedMessage[]) {
  const isSame = (message: LoadedMessage, index: number) => {
    const before = last[index];
    return (
      message === before || (message.id === before?.id && message.createdAt === before.createdAt)
    );
  };
  return last.length === next.length && next.every(isSame) ? last : next;
}

const keepMessages = keepEntries<LoadedMessage>((one, other) => one === other);
const keepTasks = keepEntries<BackgroundTaskView>(isSameRecord);
const keepBots = keepEntries<MessageBlockOf<"child_bot">[]>(isSameList);
/** In the order in which they came, which is the one they are shown in. */
const keepCounts = keepEntries<Reactions>((one, other) =>
  isSameList([...one].flat(), [...other].flat()),
);

/** The thread's latest run may have ended, and then isn't among the active ones. */
function runsOf(snap: LoadedThread | null | undefined): LoadedRun[] {
  return [...(snap?.activeRuns ?? []), ...(snap?.run ? [snap.run] : [])];
}

function repliedMessages(messages: readonly LoadedMessage[]): Map<string, LoadedMessage> {
  const replies = messages.filter(({ replyToMessageId }) => replyToMessageId);
  const ids = new Set(replies.map(({ replyToMessageId }) => replyToMessageId));
  const replied = ids.size === 0 ? [] : messages.filter(({ id }) => ids.has(id));
  return new Map(replied.map((message) => [message.id, message]));
}

const noTasks = new Map<string, BackgroundTaskView>();

function taskViews(messages: readonly LoadedMessage[], runs: readonly LoadedRun[]) {
  const hasTasks = messages.some(({ blocks }) =>
    blocks.some(({ kind }) => kind === "background_task"),
  );
  return hasTasks ? backgroundTaskViews(messages, runs) : noTasks;
}
