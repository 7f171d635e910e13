import { type FilePath, files } from "#platform/device/files.ts";
import { asRecord } from "#shared/net/as-record.ts";
import type { IntegrationsScope } from "./cache-scope.ts";

export const SAVED_CHATS = 40;
export const SAVED_INBOXES = 10;
export const SAVED_CHAT_MAX_BYTES = 1_048_576;
export const SAVED_CHATS_MAX_BYTES = 20_971_520;

const ROOT: FilePath = "cache/saved-chats-v2";
const OLD_ROOT: FilePath = "cache/saved-chats-v1";
export const INBOX = "inbox";

/** Whose chats, and under which sign-in they were seen. */
export interface SavedChatsScope extends IntegrationsScope {
  /** The folder of the current session token. */
  namespace: string;
}

function spaceFile(
  { namespace, apiBase, userId, spaceId }: SavedChatsScope,
  name: string,
): FilePath {
  const segments = [apiBase, `user-${userId}`, `space-${spaceId}`, `${name}.json`];
  return `${ROOT}/${namespace}/${segments.map(encodeURIComponent).join("/")}`;
}

/** Repeated in the file, since a file system may not tell all names apart. */
const keyOf = ({ namespace, apiBase, userId, spaceId }: SavedChatsScope, name: string) =>
  JSON.stringify([namespace, apiBase, userId, spaceId, name]);

export function removeChatFiles(): void {
  clearLegacySavedChats();
  files.remove(ROOT);
}

export function clearLegacySavedChats(): void {
  if (files.exists(OLD_ROOT)) files.remove(OLD_ROOT);
}

/** Nothing when there is none, or when it is another's. Can fail. */
export function readSavedFile(
  scope: SavedChatsScope,
  name: string,
): Readonly<Record<string, unknown>> {
  const path = spaceFile(scope, name);
  if (!files.exists(path) || files.size(path) > SAVED_CHAT_MAX_BYTES) return {};
  const record = asRecord(JSON.parse(files.readText(path)));
  return record["key"] === keyOf(scope, name) ? record : {};
}

/** Never fails: what stays is passed over again at the next read. */
export function dropSavedFile(scope: SavedChatsScope, name: string): void {
  try {
    const path = spaceFile(scope, name);
    if (files.exists(path)) files.remove(path);
  } catch {}
}

/** Makes room first, by what was written longest ago. Fails when there is none. */
export function writeSavedFile(scope: SavedChatsScope, name: string, content: object): void {
  const text = JSON.stringify({ key: keyOf(scope, name), ...content });
  const size = new TextEncoder().encode(text).length;
  if (size > SAVED_CHAT_MAX_BYTES) return;
  clearLegacySavedChats();
  const path = spaceFile(scope, name);
  makeRoom(path, size, name === INBOX);
  files.writeText(path, text);
}

function makeRoom(path: FilePath, size: number, isInbox: boolean) {
  const others = files
    .list(ROOT)
    .filter((file) => file.path !== path)
    .toSorted((a, b) => a.modifiedAt - b.modifiedAt);
  const inboxes = others.filter((file) => file.path.endsWith(`/${INBOX}.json`));
  const threads = others.filter((file) => !inboxes.includes(file));
  let total = others.reduce((sum, file) => sum + file.size, size);

  function removeOldest(list: typeof others) {
    const oldest = list.shift();
    if (!oldest) throw new Error("Saved cache budget unavailable");
    files.remove(oldest.path);
    total -= oldest.size;
  }
  const [sameKind, limit] = isInbox ? [inboxes, SAVED_INBOXES] : [threads, SAVED_CHATS];
  while (sameKind.length >= limit) removeOldest(sameKind);
  while (total > SAVED_CHATS_MAX_BYTES) removeOldest(threads);
}
