import type { RosterChatRef } from "#contract/bots/groups.ts";
import type { Space, SpaceBot, SpaceGroup } from "#contract/bots/spaces.ts";
import type { RunActivityRow } from "#contract/messages/runs.ts";
import type { Appearance } from "#ui/theme/tokens.ts";

/** As much of a space as the inbox needs. */
export type InboxSpace = Pick<
  Space,
  "id" | "name" | "isDefault" | "canDelete" | "botCount" | "bots" | "groups" | "botSections"
>;

export type InboxChat = { kind: "bot"; bot: SpaceBot } | { kind: "group"; group: SpaceGroup };

interface SpaceHeadingItem {
  type: "heading";
  key: string;
  title: string;
  space: InboxSpace;
}

export interface SectionHeadingItem {
  type: "heading";
  /** What the set of collapsed sections holds. */
  key: string;
  title: string;
  space?: undefined;
  collapsed: boolean;
  count: number;
  /** Only for the named sections of the selected space. */
  sectionId?: string | undefined;
}

/** One entry of the home list. The pinned chats are a single entry, always the first. */
export type InboxItem =
  | { type: "pinned"; chats: InboxChat[] }
  | SpaceHeadingItem
  | SectionHeadingItem
  | { type: "bot"; bot: SpaceBot }
  | { type: "group"; group: SpaceGroup };

/** How many chats of an entry are unread, and how many wait for the user. */
export interface InboxSignal {
  unread: number;
  attention: number;
}

export type ChatKind = RosterChatRef["kind"];

/** What can be done with a chat without opening it. */
export type InboxRowAction = "read" | "unread" | "archive" | "pin" | "unpin";

export interface SpaceActivity {
  active: RunActivityRow[];
  recent: RunActivityRow[];
}

export type CreateAction = "bot" | "group" | "space";

export interface ColumnInsets {
  left: number;
  right: number;
}

/** What the entries of the list do to chats and sections. */
export interface InboxChatActions {
  organizeBot: (bot: SpaceBot) => void;
  organizeGroup: (group: SpaceGroup) => void;
  botAction: (action: InboxRowAction, bot: SpaceBot) => void;
  groupAction: (action: InboxRowAction, group: SpaceGroup) => void;
  deleteSection: (section: { id: string; name: string }) => void;
  reorderPinned: (chat: InboxChat, target: InboxChat) => void;
  setPinnedDragging: (isDragging: boolean) => void;
}

/** What the entries of the list need. */
export interface InboxRenderInput extends InboxChatActions {
  appearance: Appearance;
  /** The selected one. */
  spaceId: string | undefined;
  /** The local midnight that began today. */
  day: number;
  openBot: (bot: SpaceBot) => void;
  openGroup: (group: SpaceGroup) => void;
  chooseInboxSpace: (spaceId: string) => void;
  confirmDeleteSpace: (space: InboxSpace) => void;
  toggleCollapsed: (sectionKey: string) => void;
  /** So many of the first pinned tiles can be moved. */
  pinnedReorderable: number;
  spaceBusy: boolean;
  spaceRecoveryId: string | null;
}
