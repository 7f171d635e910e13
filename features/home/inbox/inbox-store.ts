import { useSyncExternalStore } from "react";
import type { LoadFailureKind } from "#client/errors/load-failure.ts";
import { createTaskQueue } from "#client/session/task-queue.ts";
import type { Me } from "#contract/account/me.ts";
import type { BotSection } from "#contract/bots/groups.ts";
import type { Space, SpaceBot, SpaceGroup } from "#contract/bots/spaces.ts";
import { createStore } from "#shared/state/store.ts";
import { createTurns } from "#shared/state/turns.ts";
import type { SpaceActivity } from "../types.ts";
import { createLatestQueue } from "./latest-queue.ts";
import type { OrganizeTarget } from "./organize-target.ts";

/** What the server sends. The first three are those of the space that `me` is in. */
export interface InboxContents {
  bots: SpaceBot[];
  groups: SpaceGroup[];
  botSections: BotSection[];
  spaces: Space[];
  /** Null until anything is known, from the server or from before. */
  me: (Pick<Me, "userId" | "spaceId" | "name"> & Partial<Pick<Me, "email">>) | null;
}

interface InboxFailure {
  kind: LoadFailureKind;
  message: string;
}

/** What the user has done and the server hasn't confirmed, by the keys of the chats. */
export interface PendingChanges {
  unreadOverrides: ReadonlyMap<string, boolean>;
  archiving: ReadonlySet<string>;
}

export interface InboxState extends InboxContents, PendingChanges {
  /** What went wrong with a space or a new bot. Stands above the list until the next load. */
  notice: string | null;
  isLoading: boolean;
  /** A load that the user asked for. */
  isRefreshing: boolean;
  failure: InboxFailure | null;
  /** Counts the presses on "Try again". Each starts the poll anew, which a refusal has ended. */
  retries: number;
  isCreatingBot: boolean;
  activityMode: boolean;
  activity: SpaceActivity;
  /** Nothing is loaded or opened while the space changes. */
  isChangingSpace: boolean;
  /** Shows that the space changes. Unlike `isChangingSpace` it lasts until the new space is loaded. */
  spaceBusy: boolean;
  /** The selected space is gone, and the device couldn't store this one in its place. */
  spaceRecoveryId: string | null;
  /** New with each successful load. */
  loaded: { badgeGeneration: number } | null;
  /** Nothing is loaded while a new order is on its way: the old one would show again. */
  pendingReorders: number;
  isPinnedDragging: boolean;
  organizeTarget: OrganizeTarget | null;
  /** The chat that was pressed in the list, until it is open. Its row stays under the finger. */
  pressedChat: string | null;
}

export const noActivity: SpaceActivity = { active: [], recent: [] };

const initial: InboxState = {
  bots: [],
  groups: [],
  botSections: [],
  spaces: [],
  me: null,
  notice: null,
  isLoading: false,
  isRefreshing: false,
  failure: null,
  retries: 0,
  isCreatingBot: false,
  activityMode: false,
  activity: noActivity,
  isChangingSpace: false,
  spaceBusy: false,
  spaceRecoveryId: null,
  loaded: null,
  unreadOverrides: new Map(),
  archiving: new Set(),
  pendingReorders: 0,
  isPinnedDragging: false,
  organizeTarget: null,
  pressedChat: null,
};

/** The home screen's own holder. It lives as long as the screen, and so for one session. */
export type InboxStore = ReturnType<typeof createInboxStore>;

export function createInboxStore() {
  const { read, subscribe, set } = createStore(initial);
  return {
    read,
    subscribe,
    change: (changes: Partial<InboxState>) => set({ ...read(), ...changes }),
    loads: createTurns(),
    activityFetches: createTurns(),
    organizeLookups: createTurns(),
    readMarks: createLatestQueue<boolean>(),
    queueReorder: createTaskQueue(),
  };
}

/** Draws again only when the selected part is another one. */
export function useInboxValue<Value>(
  store: InboxStore,
  select: (state: InboxState) => Value,
): Value {
  const read = () => select(store.read());
  return useSyncExternalStore(store.subscribe, read, read);
}

/** Chats can't be opened or made then: they might end up in the wrong space. */
export const isSpaceUnsettled = ({ isChangingSpace, spaceRecoveryId }: InboxState): boolean =>
  isChangingSpace || spaceRecoveryId !== null;
