/*
 * Keeps a trimmed copy of the home screen's lists on the device, so that a start has something to
 * show before the server answers. After a load, saveInbox records the verified scope and has the
 * copy written in the background; at a start, loadSavedInbox finds the scope and reads the copy
 * back. Text passes through identitySource before it is written, and through displayIdentityResult
 * with the labels of now after it is read. Both ways check that the scope is current and that the
 * user is the scope's own.
 */
import type { Me } from "#contract/account/me.ts";
import type { Bot } from "#contract/bots/bot.ts";
import type { Space, SpaceBot, SpaceGroup, SpaceNavigation } from "#contract/bots/spaces.ts";
import { atRest } from "#platform/runtime/at-rest.ts";
import { asRecord } from "#shared/net/as-record.ts";
import { displayIdentityResult } from "#shared/text/display-identity.ts";
import { identitySource } from "#shared/text/identity-source.ts";
import { identityLabels } from "../api/identity-labels.ts";
import { areSpaces, hasChatLists } from "../api/usable-outputs.ts";
import { saveVerifiedIntegrationsScope } from "../session/verified-scope.ts";
import { type IntegrationsScope, isIntegrationsScopeCurrent } from "./cache-scope.ts";
import {
  dropSavedFile,
  INBOX,
  readSavedFile,
  type SavedChatsScope,
  writeSavedFile,
} from "./chat-files.ts";
import { savedChatsScope, withSessionNamespace } from "./saved-chats-scope.ts";

/**
 * Holds for each list by itself: 40 spaces with 200 bots each still make 8,000 rows.
 */
const MAX_ROWS = 200;
const MAX_SPACES = 40;

type SavedBot = SpaceBot & Pick<Bot, "threadId">;
type SavedMe = Pick<Me, "userId" | "spaceId" | "name">;

/** What the home screen shows before the server has answered. */
export interface SavedInbox {
  bots: SavedBot[];
  groups: SpaceGroup[];
  botSections: SpaceNavigation["current"]["botSections"];
  spaces: Space[];
  me: SavedMe;
}

/**
 * A new field of the current space's rows is saved only once it is named here. Rows inside
 * `spaces` are cut in number, but keep their fields.
 */
const groupFields = [
  ...(["id", "spaceId", "name", "pinned", "position", "sectionId"] as const),
  ...(["preview", "unread", "updatedAt", "members"] as const),
];
const botFields = [
  ...(["id", "spaceId", "name", "pinned", "position", "sectionId"] as const),
  ...(["preview", "unread", "updatedAt", "title", "color", "avatarSet"] as const),
  ...(["status", "runErrorId", "parentBotId", "notifyOnFinish", "threadId"] as const),
];

function pick<Row, Field extends keyof Row>(row: Row, fields: readonly Field[]): Pick<Row, Field> {
  // oxlint-disable-next-line typescript/no-unsafe-type-assertion -- one entry for each field
  return Object.fromEntries(fields.map((field) => [field, row[field]])) as Pick<Row, Field>;
}

const rows = <Row>(list: readonly Row[]): Row[] => list.slice(0, MAX_ROWS);

function inboxOf({ current, spaces }: SpaceNavigation, me: SavedMe): SavedInbox {
  // The shortened lists have to follow `...space`, or the spread would put the full ones back.
  return {
    bots: rows(current.bots).map((bot) => pick(bot, botFields)),
    groups: rows(current.groups).map((group) => pick(group, groupFields)),
    botSections: rows(current.botSections),
    spaces: spaces.slice(0, MAX_SPACES).map((space) => ({
      ...space,
      bots: rows(space.bots),
      groups: rows(space.groups),
      externalConversations: [],
    })),
    me: pick(me, ["userId", "spaceId", "name"]),
  };
}

export function writeSavedInbox(
  scope: SavedChatsScope,
  navigation: SpaceNavigation,
  me: SavedMe,
): void {
  // The file is found by scope, so an answer about another user must not end up in it.
  if (!isIntegrationsScopeCurrent(scope) || me.userId !== scope.userId) return;
  try {
    writeSavedFile(scope, INBOX, { inbox: inboxOf(identitySource(navigation), me) });
  } catch {} // The next start waits for the server.
}

/** For each successful load. Works in the background. */
export function saveInbox(
  scope: IntegrationsScope,
  navigation: SpaceNavigation,
  me: SavedMe,
): void {
  if (!isIntegrationsScopeCurrent(scope) || me.userId !== scope.userId) return;
  const { sessionGeneration, ...verified } = scope;
  void saveVerifiedIntegrationsScope(sessionGeneration, verified);
  void writeLater(scope, navigation, me);
}

/** A long inbox takes a while to write, and has to be shown first. */
async function writeLater(scope: IntegrationsScope, navigation: SpaceNavigation, me: SavedMe) {
  // The session can change during either wait, which is why writeSavedInbox checks the scope
  // again.
  const saved = await withSessionNamespace(scope);
  await atRest(0);
  if (saved) writeSavedInbox(saved, navigation, me);
}

export function readSavedInbox(scope: SavedChatsScope): SavedInbox | null {
  // An outdated scope says nothing against the copy, so the file stays.
  if (!isIntegrationsScopeCurrent(scope)) return null;
  try {
    const { inbox } = readSavedFile(scope, INBOX);
    if (isInbox(inbox) && inbox.me.userId === scope.userId) {
      return displayIdentityResult(["bootstrap"], inbox, identityLabels());
    }
  } catch {} // as with any other copy that can't be used
  // Reached when the shape is wrong, when the user is another one, and when reading or labelling
  // throws.
  dropSavedFile(scope, INBOX);
  return null;
}

function isInbox(value: unknown): value is SavedInbox {
  // Empty strings pass here; readSavedInbox then compares the user with the scope.
  const { spaces, me } = asRecord(value);
  const { userId, spaceId, name } = asRecord(me);
  return (
    hasChatLists(value) &&
    areSpaces(spaces) &&
    [userId, spaceId, name].every((text) => typeof text === "string")
  );
}

export async function loadSavedInbox(): Promise<SavedInbox | null> {
  const scope = await savedChatsScope();
  return scope && readSavedInbox(scope);
}
