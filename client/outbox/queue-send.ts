import { t } from "#i18n/t.ts";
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
  holdsFiles,
  isBeingRead,
  OUTBOX_MAX_ENTRIES,
  type UnsentSend,
  type UnsentSendPayload,
  type UnsentSendsAdapter,
} from "./unsent-send.ts";

const tooMany = () => new Error(t("Too many unsent messages"));

/**
 * By nonce, what a restart would not find whole. Only this may join the list: a view may still hold
 * what has long been sent or deleted.
 */
const unstored = new Set<string>();

/** Fails, with the composer's draft untouched, when too many wait or there is no session. */
export function createUnsentSend(payload: UnsentSendPayload, newNonce: () => string): UnsentSend {
  const scope = outboxAdapter()?.scope();
  if (!scope) throw new Error("SESSION_CHANGED");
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
  if (!hasRoom || findUnsentSend(entry)) throw tooMany();
  unstored.add(entry.clientNonce);
  return entry;
}

/**
 * Queues a new message, or one to be tried again, which keeps its place. A changed `imageHandling`
 * is taken over. Resolves with whether the server has accepted it, when nothing more can be sent.
 */
export async function queueUnsentSend(entry: UnsentSend, isForced = false): Promise<boolean> {
  const { imageHandling } = entry;
  const own = { ...(findUnsentSend(entry) ?? entry), imageHandling, missing: undefined };
  if (!isInScope(own) || own.state === "pending" || own.state === "refused") return false;
  const stored = unstored.has(own.clientNonce) ? await store(own) : own;
  if (!findUnsentSend(own)) return false;
  if (stored) putUnsentSend({ ...stored, state: "queued" });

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

/**
 * The message stands in its chat at once, as one on its way. Gives it back when its files are read and
 * a restart would find it with them. Else it waits there as "failed", and may not leave.
 */
async function store(entry: UnsentSend): Promise<UnsentSend | undefined> {
  const adapter = outboxAdapter();
  if (!adapter) return undefined;
  let own: UnsentSend = { ...entry, state: "pending" };
  if (isBeingRead(own)) {
    putUnsentSend(own);
    own = await readFiles(own);
    if (!findUnsentSend(own)) return undefined; // taken back, or its person has signed out
  }
  let stored = own;
  try {
    if (holdsFiles(own)) stored = admit(own, adapter);
    putUnsentSend(stored); // after its files, so that no restart finds it without them
    await adapter.disk.settle?.(stored);
    unstored.delete(own.clientNonce);
  } catch (failure) {
    // It holds its files itself again: a restart would miss those for which there was no room.
    if (isInScope(own)) keepUndelivered(own, failure, adapter);
    adapter.disk.forget(own);
    return undefined;
  }
  if (!stored.missing || !isInScope(stored)) return stored;
  const failed: UnsentSend = { ...stored, state: "failed", error: stored.missing.join(", ") };
  putUnsentSend(failed);
  adapter.notDelivered(failed);
  return undefined;
}

async function readFiles(entry: UnsentSend): Promise<UnsentSend> {
  const { payload } = entry;
  const read = await Promise.all(payload.attachments.map(async (file) => file.reading ?? file));
  const attachments = read.filter((file) => typeof file !== "string");
  const missing = read.filter((file) => typeof file === "string");
  return {
    ...entry,
    payload: { ...payload, attachments },
    missing: missing.length > 0 ? missing : undefined,
  };
}

function admit(entry: UnsentSend, { disk }: UnsentSendsAdapter): UnsentSend {
  const admitted = disk.admit(entry);
  if (admitted === false) throw tooMany();
  return admitted === true ? entry : admitted;
}

/** Leaves a message alone that is being delivered. */
export function discardUnsentSend(entry: UnsentSend): void {
  const own = findUnsentSend(entry);
  if (own?.state === "pending" && !isBeingRead(own)) return;
  unstored.delete(entry.clientNonce);
  removeUnsentSends(({ clientNonce }) => clientNonce === entry.clientNonce);
  // The next ones of its chat have waited for its files.
  if (own?.state === "pending") void sendWaitingMessages();
}
