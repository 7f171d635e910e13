import type { ComponentRef } from "react";
import type { View } from "react-native";
import type { BotAvatarSet } from "#contract/avatar-value.ts";
import type { GroupMember } from "#contract/bots/member.ts";
import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import type { LoginFieldInput } from "#contract/tools/logins.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";

/** A bot as far as messages show one. */
export interface KnownBot {
  id: string;
  name: string;
  color: string;
  avatarSet?: BotAvatarSet | undefined;
}

/** What a name in a message may stand for. A connector has a logo. */
export interface MentionTarget {
  id: string;
  name: string;
  logo?: string | undefined;
  kind?: "connector";
}

/** The colors of the user's own bubbles, where they follow the bot's. */
export interface UserBubbleColors {
  background: string;
  foreground: string;
}

/** What a background task's card shows of its run. */
export interface BackgroundTaskView {
  status: MessageBlockOf<"background_task">["status"];
  /** The message with its result, to jump to. */
  resultMessageId?: string | undefined;
}

export interface ArtifactTarget {
  artifactId: string;
  name: string;
  mimeType: string;
}

/** For what shows one file of a chat over the whole screen. */
export interface ArtifactViewerProps {
  threadTarget: ThreadTarget;
  target: ArtifactTarget;
  onClose: () => void;
}

export interface PeerTarget {
  peerBotId: string;
  peerBotName: string;
}

interface MessageAccessibilityAction {
  name: string;
  label: string;
}

/** The message menu of a row, for whatever in the bubble can be pressed. */
export interface MessageActionProps {
  /** Hears of what a screen reader stops at. */
  ref?: ((view: ComponentRef<typeof View> | null) => void) | undefined;
  onLongPress?: (event: { nativeEvent: { pageX: number; pageY: number } }) => void;
  accessibilityActions?: MessageAccessibilityAction[];
  onAccessibilityAction?: (event: { nativeEvent: { actionName: string } }) => void;
}

/** The menu as a screen reader gets it, for cards that leave the long press to their row. */
export type MessageAccessibility = Omit<MessageActionProps, "onLongPress">;

/** Rejects when the answer was not delivered. */
export type AnswerMessage = (
  message: LoadedMessage,
  answer: string,
  fields?: LoginFieldInput[],
  dismiss?: boolean,
) => Promise<void>;

/** Reports where a card's head begins and where the card ends, in the window. */
export type HelperMeasure = (report: (headTop: number, cardBottom: number) => void) => void;

/** Runs `toggle` so that the card which opens or closes stays under the finger. */
export type HelperToggle = (measure: HelperMeasure, toggle: () => void, expanding: boolean) => void;

export interface MessageBubbleProps {
  /** A live one has an id that begins with "progress:" or "subagent:". */
  message: LoadedMessage;
  /** The thread's bot, in a group its first member; empty when neither is known. */
  botId: string;
  groupId?: string | undefined;
  botName: string;
  showBotSenderName: boolean;
  bots: KnownBot[];
  members?: GroupMember[] | undefined;
  /** Undefined while it isn't known whether its run still waits. */
  canAnswer: boolean | undefined;
  canDismiss: boolean;
  /** Bots created just before this message and folded into it. */
  mentions?: MessageBlockOf<"child_bot">[] | undefined;
  appMentionTargets?: MentionTarget[] | undefined;
  peerReplies?: "expanded" | "collapsed" | undefined;
  /** By run id. */
  backgroundTasks?: ReadonlyMap<string, BackgroundTaskView> | undefined;
  liveLabel?: string | undefined;
  userBubble?: UserBubbleColors | undefined;
  actionProps: MessageActionProps;
  /** The row itself takes double taps and long presses. */
  doubleTapSurface?: boolean;
  onAnswer: AnswerMessage;
  onOpenBot: (botId: string, name: string) => void;
  onOpenComputer: (botId: string, name: string) => void;
  onChoiceDismissed?: (question: string) => void;
  onPreviewMarkdown: (target: ArtifactTarget) => void;
  onPreviewImage: (target: ArtifactTarget) => void;
  onTogglePeerReplies: (messageId: string) => void;
  onOpenPeerChat: (peer: PeerTarget) => void;
  onHelperToggle?: HelperToggle;
  onJump: (messageId: string) => void;
}
