import type { BotAvatarSet } from "#contract/avatar-value.ts";
import type { GroupMember } from "#contract/bots/member.ts";
import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import type { MessageReaction } from "#contract/reactions.ts";
import type {
  AnswerMessage,
  ArtifactTarget,
  BackgroundTaskView,
  HelperToggle,
  KnownBot,
  MentionTarget,
  PeerTarget,
  UserBubbleColors,
} from "#features/messages/types.ts";
import type { OnRowHeight } from "#platform/lists/history-page.tsx";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";

/** What the rows of a thread can do. The object stays the same while the screen is open. */
export interface ThreadRowActions {
  helperToggle: HelperToggle;
  reply: (message: LoadedMessage) => void;
  quote: (message: LoadedMessage) => void;
  select: (text: string) => void;
  speak: (message: LoadedMessage) => void;
  /** True when the server took it. */
  react: (message: LoadedMessage, reaction: MessageReaction) => Promise<boolean>;
  markUnread: (message: LoadedMessage) => void;
  answer: AnswerMessage;
  openBot: (botId: string, name: string) => void;
  openComputer: (botId: string, name: string) => void;
  previewMarkdown: (target: ArtifactTarget) => void;
  previewImage: (target: ArtifactTarget) => void;
  jump: (messageId: string) => void;
  dismissChoice: (messageId: string, question: string) => void;
  togglePeerReplies: (markerId: string) => void;
  openPeerChat: (peer: PeerTarget) => void;
  /** Where a row of the pinned page was laid out. */
  layout: (messageId: string, y: number, index: number) => void;
}

/** Everything that one message row needs to know of its thread. */
export interface MessageRowModel {
  message: LoadedMessage;
  actions: ThreadRowActions;
  botId?: string | undefined;
  groupId?: string | undefined;
  /** In a group its first member. */
  bubbleBotId: string;
  /** Of the bot that speaks. */
  botName: string;
  showBotSenderName: boolean;
  bots: KnownBot[];
  members?: GroupMember[] | undefined;
  readOnly: boolean;
  onCall: boolean;
  inGroup: boolean;
  userBubble?: UserBubbleColors | undefined;
  appMentionTargets?: MentionTarget[] | undefined;
  /** Undefined while it isn't known whether its run still waits. */
  canAnswer: boolean | undefined;
  canDismiss: boolean;
  highlighted: boolean;
  separator: boolean;
  unreadDivider: boolean;
  markedUnread: boolean;
  replyAuthor?: string | undefined;
  replyFallbackText?: string | undefined;
  waitingForUser: boolean;
  messageReactions?: ReadonlyMap<MessageReaction, number> | undefined;
  mentions?: MessageBlockOf<"child_bot">[] | undefined;
  peerReplies?: "expanded" | "collapsed" | undefined;
  /** The working bot beside a live reply. */
  activityBotId?: string | undefined;
  activityColor?: string | undefined;
  activityAvatarSet?: BotAvatarSet | undefined;
  activityStatus?: string | undefined;
  liveLabel?: string | undefined;
  backgroundTasks?: ReadonlyMap<string, BackgroundTaskView> | undefined;
  /** On a page the Tab key leads to this message, and the arrow keys to those around it. */
  isTabStop: boolean;
  /** On the pinned page rows report where they were laid out. */
  enableJump: boolean;
  index: number;
  onHeight?: OnRowHeight | undefined;
}
