import type { UnsentAttachment } from "#client/outbox/unsent-send.ts";
import type { VoiceStatus } from "#contract/models/voice.ts";
import type { AgentSkillCatalogEntry } from "#contract/work/skills.ts";
import type { MenuAction } from "#platform/controls/menu.tsx";
import type { ComposerMentionOption } from "#shared/composer/mentions.ts";
import type { SlashActionId } from "#shared/composer/prompt.ts";
import type { ThreadHeaderStyles } from "../header/header-styles.ts";

/** A message as it stands in the composer. Two are equal when their JSON texts are. */
export interface ComposerSnapshot extends ComposerContext {
  promptText: string;
  mentions: readonly ComposerMentionOption[];
  skill: AgentSkillCatalogEntry | null;
}

/** What the screen keeps for the message that is being written. */
export interface ComposerContext {
  replyTargetId?: string | undefined;
  replyQuote?: string | null | undefined;
  attachmentIds?: readonly string[] | undefined;
}

/** What the screen does with the composer. */
export interface ComposerHandle {
  snapshot: () => ComposerSnapshot;
  /** Empties it. */
  reset: () => void;
  /** For a choice in a menu, which is still closing. */
  focus: () => void;
}

/** A file that waits to be sent with the next message of its thread. */
export interface PendingAttachment extends UnsentAttachment {
  threadKey: string;
}

export interface ThreadComposerProps extends ComposerContext {
  /** What the empty field says, and its name. */
  composerPrompt: string;
  /** To whom the message replies, for screen readers. */
  replyNote?: string | undefined;
  /** Everything that "@" can offer in this thread. */
  composerMentionTargets: readonly ComposerMentionOption[];
  /** "@" was typed: whatever of the targets is still missing should be loaded. */
  onMentionRequested?: (() => void) | undefined;
  agentSkills: readonly AgentSkillCatalogEntry[];
  /** Nothing in a group. */
  botId?: string | undefined;
  /** A call with the bot is going on, or the screen isn't in front. */
  onCall?: boolean;
  /** A call is about to begin. */
  isCalling?: boolean;
  /** Of managed deployments alone. Their dictation has its place in the capsule, before Send. */
  voiceStatus?: Pick<VoiceStatus, "managed" | "transcription"> | undefined;
  /** A bot works, or waits for the person. */
  working: boolean;
  /** It is being stopped. */
  sending: boolean;
  attachActions: MenuAction[];
  attachFrom: (actionId: string) => void;
  send: () => unknown;
  stop: () => unknown;
  startVoiceCall: () => void;
  onSlashAction: (id: SlashActionId) => void;
  onFocus?: (() => void) | undefined;
  /** A list of what "@" or "/" offers opens or closes. */
  onChoosing?: ((isChoosing: boolean) => void) | undefined;
  /** The person can write at once. */
  autoFocus?: boolean;
  styles: Pick<ThreadHeaderStyles, "circleButton" | "composerFill">;
}
