import { t } from "#i18n/t.ts";
import { createTaskQueue } from "../session/task-queue.ts";
import { keepUndelivered, sendWaitingMessages, subscribeDelivered } from "./drain.ts";
import {
  findUnsentSend,
  isInScope,
  isUndelivered,
  listUnsentSends,
  outboxAdapter,
  outboxEpoch,
  putUnsentSend,
  removeUnsentSends,
  restoreUnsentSends,
} from "./outbox.ts";
import {
  OUTBOX_MAX_ENTRIES,
  OUTBOX_STORAGE_UNAVAILABLE,
  type UnsentSend,
  type UnsentSendPayload,
} from "./unsent-send.ts";

/**
 * By nonce, what a restart would not find yet. Only this may join the list: a view may still hold
 * what has long been sent or deleted.
 */
const unstored = new Set<string>();

/** The device has refused to store the message, which lasts as long as the app runs. */
export const isUnstored = ({ clientNonce }: UnsentSend): boolean => unstored.has(clientNonce);

/** Fails, with the composer's draft untouched, when there is no room or no session. */
export function createUnsentSend(payload: UnsentSendPayload, newNonce: () => string): UnsentSend {
  const adapter = outboxAdapter();
  const scope = adapter?.scope();
  if (!adapter || !scope) throw new Error("SESSION_CHANGED");
  restoreUnsentSends();
  const entry: UnsentSend = {
    payload,
    clientNonce: newNonce(),
    artifactIds: new Map(),
    state: "queued",
    session: outboxEpoch(),
    ...scope,
  };
  const hasRoom = listUnsentSends().filter(isUndelivered).length < OUTBOX_MAX_ENTRIES;
  const admitted = hasRoom && !findUnsentSend(entry) && adapter.disk.admit(entry);
  if (admitted === false) throw new Error(t("Too many unsent messages"));
  unstored.add(entry.clientNonce);
  return admitted === true ? entry : admitted;
}

/**
 * Queues a new message, or one to be tried again, which keeps its place. A changed `imageHandling`
 * is taken over. Resolves with whether the server has accepted it, when nothing more can be sent.
 */
export async function queueUnsentSend(entry: UnsentSend, isForced = false): Promise<boolean> {
  const { state } = findUnsentSend(entry) ?? entry;
  if (!isInScope(entry) || state === "pending" || state === "refused") return false;
  if (isUnstored(entry)) await store(entry);
  const stored = findUnsentSend(entry);
  if (!stored || isUnstored(entry)) return false;
  putUnsentSend({ ...stored, imageHandling: entry.imageHandling, state: "queued" });

  let isAccepted = false;
  const stopListening = subscribeDelivered(({ clientNonce, acceptedSeq }) => {
    if (clientNonce === entry.clientNonce) isAccepted = acceptedSeq !== undefined;
  });
  try {
    await sendWaitingMessages(isForced);
  } finally {
    stopListening();
  }
  return isAccepted && isInScope(entry);
}

/** One after the other, so that no message is ready to leave before an earlier one. */
const storeInTurn = createTaskQueue();

/**
 * The message stands in its chat at once, as one on its way. It leaves when a restart would find it,
 * and else waits there as "failed".
 */
function store(entry: UnsentSend): Promise<void> {
  putUnsentSend({ ...entry, state: "pending" });
  return storeInTurn(async () => {
    const adapter = outboxAdapter();
    try {
      await adapter?.disk.settle?.(entry);
      unstored.delete(entry.clientNonce);
    } catch (cause) {
      const failure = new Error(OUTBOX_STORAGE_UNAVAILABLE, { cause });
      if (adapter && findUnsentSend(entry)) keepUndelivered(entry, failure, adapter);
    }
  });
}

/** Leaves a message alone that is being delivered. */
export function discardUnsentSend(entry: UnsentSend): void {
  if (findUnsentSend(entry)?.state === "pending") return;
  unstored.delete(entry.clientNonce);
  removeUnsentSends(({ clientNonce }) => clientNonce === entry.clientNonce);
}
