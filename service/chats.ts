/*
 * Keeps spaces, bots, groups and sections in tables and turns their rows into what a user sees.
 * Rows leave out what changes with each message: toBot and toGroup add it from the thread when
 * they are called. navigation() builds on findSpace, spacesOf and listSpace, while threadOf gives
 * bots and groups the same thread shape for the rest of the server.
 */
import { randomUUID } from "node:crypto";
import type { Bot } from "#contract/bots/bot.ts";
import type { ExternalConversation } from "#contract/bots/external-conversations.ts";
import type { BotSection, Group } from "#contract/bots/groups.ts";
import type { SpaceNavigation } from "#contract/bots/spaces.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { botDefaults, groupDefaults } from "./new-chat.ts";
import type { User } from "./sign-in/auth.ts";
import type { Store } from "./store.ts";
import type { Thread, Threads } from "./threads.ts";

export interface SpaceRow {
  id: string;
  name: string;
  /** Null for a space that everybody on this server shares. */
  ownerId: string | null;
  /**
   * An ISO time, which spacesOf compares as text.
   */
  createdAt: string;
}

/** What changes with every message is read from the thread. */
export type BotRow = Omit<Bot, "preview" | "runErrorId" | "status" | "unread" | "updatedAt">;
/**
 * Stores the ids of the members only. toGroup looks the bots up, so a changed name or colour shows
 * in the group at once.
 */
export type GroupRow = Omit<Group, "members" | "preview" | "unread" | "updatedAt"> & {
  botIds: string[];
};
export type SectionRow = BotSection & { spaceId: string };

export type Chats = ReturnType<typeof createChats>;

/** Spaces with their bots, groups and sections. */
export function createChats(store: Store, threads: Threads) {
  const spaces = store.table<SpaceRow>("spaces");
  const bots = store.table<BotRow>("bots", botDefaults);
  const groups = store.table<GroupRow>("groups", groupDefaults);
  const sections = store.table<SectionRow>("sections");
  const externalConversations = store.table<ExternalConversation>("external-conversations");

  const addSpace = (name: string, ownerId: string | null) =>
    spaces.save({ id: randomUUID(), name, ownerId, createdAt: new Date().toISOString() });

  /** Their own before the shared ones, each oldest first: the first own one stays the default. */
  const spacesOf = (user: User) => {
    // ISO times of the same form sort by date when compared as text. toSorted returns a new array
    // and leaves the list as it was.
    const listed = spaces.list().toSorted((a, b) => a.createdAt.localeCompare(b.createdAt));
    // Goes through the sorted list once for each owner. A shared space from Monday and an own one
    // from Tuesday come out with the own one first.
    return [user.id, null].flatMap((owner) => listed.filter(({ ownerId }) => ownerId === owner));
  };

  /** Undefined for a space that isn't there or isn't theirs. Without an id, the user's own. */
  function findSpace(user: User, id?: string) {
    const own = spacesOf(user);
    // Searches only the user's list, so the id of somebody else's space gives undefined, just like
    // an unknown one.
    if (id) return own.find((space) => space.id === id);
    // Without a space of their own, the user gets the oldest shared one, or undefined if there is
    // none.
    return own[0];
  }

  function toBot(row: BotRow, user: User): Bot {
    // An active run goes before a later one that has ended, so a bot that still waits for an
    // answer shows as waiting.
    const run = threads.activeRuns(row.threadId).at(-1) ?? threads.lastRun(row.threadId);
    return {
      ...row,
      ...threads.summary(row.threadId, user.id, row.createdAt),
      status: run?.status ?? "completed",
      runErrorId: run?.status === "failed" ? run.id : null,
    };
  }

  function toGroup({ botIds, ...row }: GroupRow, user: User): Group {
    // An id without a bot becomes an empty array, which flatMap drops, so the group can still be
    // shown.
    const members = botIds.flatMap((id) => bots.get(id) ?? []);
    return {
      ...row,
      ...threads.summary(row.threadId, user.id, row.createdAt),
      members: members.map((bot) => toMember(bot, row.threadId)),
    };
  }

  function toMember({ id, name, color, avatarSet }: BotRow, threadId: string) {
    // Looks only at active runs in the group's thread. What the bot does in its own chat doesn't
    // show here, and without an active run the status is undefined.
    const run = threads.activeRuns(threadId).find(({ botId }) => botId === id);
    return { botId: id, name, color, avatarSet, status: run?.status };
  }

  // Leaves out archived bots and groups. listSpace and navigation() build on this, so both follow
  // the same rule.
  const inSpace = (spaceId: string) => ({
    bots: bots.list().filter((bot) => bot.spaceId === spaceId && !bot.archivedAt),
    groups: groups.list().filter((group) => group.spaceId === spaceId && !group.archivedAt),
    botSections: sections
      .list()
      .filter((section) => section.spaceId === spaceId)
      .toSorted((a, b) => a.position - b.position),
  });

  function listSpace(space: SpaceRow, user: User) {
    // The external conversations below are filtered by these rows, so those of an archived bot
    // disappear with it.
    const rows = inSpace(space.id);
    return {
      id: space.id,
      name: space.name,
      bots: rows.bots.map((row) => toBot(row, user)),
      groups: rows.groups.map((row) => toGroup(row, user)),
      botSections: rows.botSections,
      externalConversations: externalConversations
        .list()
        .filter(({ botId }) => rows.bots.some(({ id }) => id === botId)),
    };
  }

  function navigation(user: User, current: SpaceRow): SpaceNavigation {
    // The user's default space. It is compared by identity below, which relies on the table
    // handing out the same row objects on each call. A shared space can be the default, but it
    // can't be renamed or deleted.
    const own = findSpace(user);
    return {
      current: listSpace(current, user),
      spaces: spacesOf(user).map((space) => ({
        ...listSpace(space, user),
        isDefault: space === own,
        hasContent: inSpace(space.id).bots.length > 0,
        canRename: space.ownerId !== null,
        canDelete: space.ownerId !== null && space !== own,
      })),
    };
  }

  /** The thread of a chat in this space. */
  function findThread(space: SpaceRow, { botId = "", groupId = "" }: ThreadTarget) {
    // The space is checked as well as the id, so a chat of another space counts as not found.
    // Archived chats are still found here, unlike in inSpace.
    const bot = bots.get(botId);
    if (bot?.spaceId === space.id) return threadOf(bot);
    const group = groups.get(groupId);
    if (group?.spaceId === space.id) return threadOf(group);
    return undefined;
  }

  function threadOf(chat: BotRow | GroupRow): Thread {
    const place = { id: chat.threadId, spaceId: chat.spaceId };
    // Only group rows have botIds, which tells the two kinds apart. The thread of a bot lists just
    // that bot and has no groupId, and newArtifact decides by this who owns a file.
    return "botIds" in chat
      ? { ...place, groupId: chat.id, botIds: chat.botIds }
      : { ...place, botIds: [chat.id] };
  }

  function findThreadOfRun({ threadId }: { threadId: string }) {
    // Searches the chats of all spaces, archived ones included, since a run knows only its
    // threadId.
    const chat = [...bots.list(), ...groups.list()].find((row) => row.threadId === threadId);
    return chat && threadOf(chat);
  }

  return {
    spaces,
    bots,
    groups,
    sections,
    externalConversations,
    addSpace,
    spacesOf,
    findSpace,
    inSpace,
    navigation,
    toBot,
    toGroup,
    toMember,
    findThread,
    findThreadOfRun,
    threadOf,
  };
}
