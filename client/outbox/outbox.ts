import { type FilePath, files } from "#platform/device/files.ts";
import { isModelRequiredSendError } from "#shared/runs/send-errors.ts";
import { createListeners } from "#shared/state/listeners.ts";
import type { UnsentSend, UnsentSendsAdapter } from "./unsent-send.ts";

/** Not in the cache, which the system may clear: nobody else has these messages yet. */
export const OUTBOX_FOLDER: FilePath = "documents/outbox";

let adapter: UnsentSendsAdapter | undefined;

/** In the order in which they were written. A fresh list after every change. */
let entries: readonly UnsentSend[] = [];

/** Moves when the outbox is emptied: what is still on its way then belongs to nobody. */
let epoch = 0;

/** Before the list was read, nothing may be written: it would replace what waits on the disk. */
let isRestored = false;

/**
 * By nonce, what a restart would not find whole: it may not leave yet. Only this may join the list,
 * since a view may still hold what has long been sent or deleted.
 */
const unstored = new Set<string>();

export const isUnstored = ({ clientNonce }: UnsentSend): boolean => unstored.has(clientNonce);

/** For a message that was only just written. */
export function holdUntilStored({ clientNonce }: UnsentSend): void {
  unstored.add(clientNonce);
}

/** It is stored, or was taken back. False when nothing held it any more. */
export const stopHolding = ({ clientNonce }: UnsentSend): boolean => unstored.delete(clientNonce);

const changes = createListeners();

/** The chats that are on screen, by how many views, and the user's messages that they show. */
const openViews = new Map<string, number>();
const shownSeqs = new Map<string, ReadonlySet<number>>();

export function configureUnsentSends(installed: UnsentSendsAdapter): void {
  adapter = installed;
}

export const outboxAdapter = (): UnsentSendsAdapter | undefined => adapter;
export const outboxEpoch = (): number => epoch;
export const listUnsentSends = (): readonly UnsentSend[] => entries;

export const subscribeUnsentSends = changes.subscribe;

function publish(next: readonly UnsentSend[]) {
  entries = next;
  if (isRestored) adapter?.disk.save(entries.filter(isUndelivered));
  changes.notify();
}

/** Writes the list again if the disk was full at its last change. Else it may be another tab's by now. */
export async function saveUnsentSends(): Promise<void> {
  await adapter?.disk.settle?.().catch(() => publish(entries));
}

export const isUndelivered = (entry: UnsentSend): boolean => entry.acceptedSeq === undefined;

/** Whether it belongs to the person who is signed in, in whatever space it was written. */
export function isInScope(entry: UnsentSend): boolean {
  const scope = adapter?.scope();
  return (
    scope !== undefined &&
    entry.session === epoch &&
    entry.apiBase === scope.apiBase &&
    entry.userId === scope.userId &&
    entry.cacheSession === scope.cacheSession
  );
}

/** Whether what is queued leaves by itself: the server is there, and has asked for no pause. */
export const isLineMoving = (): boolean =>
  adapter?.serverReachable() === true &&
  !entries.some(({ state, error }) => state === "queued" && error !== undefined);

const isSame = (entry: UnsentSend) => (other: UnsentSend) =>
  other.clientNonce === entry.clientNonce;

/** As it is now. Nothing once it has left the outbox. */
export const findUnsentSend = (entry: UnsentSend): UnsentSend | undefined =>
  entries.find(isSame(entry));

/** Puts the new version in the place of the old one, and a new message at the end. */
export function putUnsentSend(entry: UnsentSend): void {
  const isListed = entries.some(isSame(entry));
  publish(
    isListed ? entries.map((other) => (isSame(entry)(other) ? entry : other)) : [...entries, entry],
  );
}

/** The list goes first: files without a message are swept up, a message without its files fails. */
export function removeUnsentSends(isGone: (entry: UnsentSend) => boolean): void {
  const gone = entries.filter(isGone);
  if (gone.length === 0) return;
  publish(entries.filter((entry) => !gone.includes(entry)));
  for (const entry of gone) adapter?.disk.forget(entry);
}

export async function prepareRestore(): Promise<void> {
  if (!isRestored) await adapter?.disk.prepareLoad?.();
}

/** Reads what an earlier launch left. Does nothing the second time. */
export function restoreUnsentSends(): void {
  const scope = adapter?.scope();
  if (isRestored || !adapter || !scope) return;
  const loaded = adapter.disk.load(epoch, scope).map((entry): UnsentSend => {
    const needsModel = entry.state === "refused" && isModelRequiredSendError(entry.error);
    return needsModel ? { ...entry, state: "failed" } : entry;
  });
  isRestored = true;
  publish(loaded);
}

/** For a change of person or server. */
export function clearUnsentSends(): void {
  epoch += 1;
  isRestored = false;
  shownSeqs.clear();
  unstored.clear();
  if (adapter) adapter.disk.clear();
  else removeFolder();
  publish([]);
}

/** The session may end before delivery has been loaded, which brings the adapter. */
function removeFolder() {
  try {
    files.remove(OUTBOX_FOLDER);
  } catch {} // What stays is swept up when the list is read.
}

export { clearUnsentSends as clearFailedSends };

/** The server's copies of these messages are on screen, so that ours can go. */
export function confirmEchoes(threadKey: string, seqs: ReadonlySet<number>): void {
  shownSeqs.set(threadKey, seqs);
  removeUnsentSends(
    ({ payload, acceptedSeq }) =>
      payload.originThreadKey === threadKey && acceptedSeq !== undefined && seqs.has(acceptedSeq),
  );
}

/** Returns what closes the view again. */
export function openThreadView(threadKey: string): () => void {
  openViews.set(threadKey, (openViews.get(threadKey) ?? 0) + 1);
  return () => {
    const left = (openViews.get(threadKey) ?? 1) - 1;
    if (left > 0) {
      openViews.set(threadKey, left);
      return;
    }
    openViews.delete(threadKey);
    shownSeqs.delete(threadKey);
    removeUnsentSends(
      (entry) => entry.payload.originThreadKey === threadKey && !isUndelivered(entry),
    );
  };
}

/** Whether its bubble has to stay until the chat on screen shows the server's copy. */
export function awaitsEcho({ payload, acceptedSeq }: UnsentSend): boolean {
  const { originThreadKey, reroutedToGroup } = payload;
  return (
    acceptedSeq !== undefined &&
    !reroutedToGroup &&
    openViews.has(originThreadKey) &&
    !shownSeqs.get(originThreadKey)?.has(acceptedSeq)
  );
}
