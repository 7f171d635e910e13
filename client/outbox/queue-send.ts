import { attachmentSizeLabel } from "#contract/messages/attachments.ts";
import { t } from "#i18n/t.ts";
import { keepUndelivered, sendWaitingMessages, subscribeDelivered } from "./drain.ts";
import { leaveOut, type Reasons } from "./left-out-files.ts";
import { OUTBOX_MAX_BYTES } from "./outbox-disk.ts";
import {
  findUnsentSend,
  holdUntilStored,
  isInScope,
  isUndelivered,
  isUnstored,
  listUnsentSends,
  outboxAdapter,
  outboxEpoch,
  putUnsentSend,
  removeUnsentSends,
  restoreUnsentSends,
  stopHolding,
} from "./outbox.ts";
import {
  holdsFiles,
  OUTBOX_MAX_ENTRIES,
  type UnsentSend,
  type UnsentSendPayload,
  type UnsentSendsAdapter,
} from "./unsent-send.ts";

const tooMany = () => new Error(t("Too many unsent messages"));

/** By nonce. A second attempt beside the first would lose the files when the disk refuses them. */
const storing = new Set<string>();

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
  holdUntilStored(entry);
  return entry;
}

/**
 * Queues a new message, or one to be tried again, which keeps its place. A changed `imageHandling`
 * is taken over. Resolves with whether the server has accepted it, when nothing more can be sent.
 */
export async function queueUnsentSend(entry: UnsentSend, isForced = false): Promise<boolean> {
  const { clientNonce, imageHandling } = entry;
  const listed = findUnsentSend(entry);
  if (!listed && !isUnstored(entry)) return false; // sent or deleted meanwhile
  const own = listed ?? entry;
  if (!isInScope(own) || own.state === "pending" || own.state === "refused") return false;
  const untold = { missing: undefined, error: undefined, imageConfirmation: undefined };
  const queued: UnsentSend = { ...own, ...untold, imageHandling, state: "queued" };
  if (!isUnstored(entry)) putUnsentSend(queued);
  else if (!storing.has(clientNonce)) {
    storing.add(clientNonce);
    await store(queued).finally(() => storing.delete(clientNonce));
  }

  let isAccepted = false;
  const stopListening = subscribeDelivered((delivered) => {
    if (delivered.clientNonce === clientNonce) isAccepted = delivered.acceptedSeq !== undefined;
  });
  try {
    await sendWaitingMessages(isForced);
  } finally {
    stopListening();
  }
  return isAccepted && isInScope(entry);
}

/**
 * The message stands in its chat at once. It may leave when its files are read and a restart would
 * find it with them. If that can't be, it waits there as "failed".
 */
async function store(entry: UnsentSend) {
  const adapter = outboxAdapter();
  if (!adapter) return;
  let own = entry;
  if (own.payload.attachments.some(({ reading }) => reading !== undefined)) {
    putUnsentSend(own);
    own = await readFiles(own);
    if (!isUnstored(own)) return; // taken back, or its person has signed out
  }
  own = leaveOut(own, oversized(own));
  try {
    const stored = holdsFiles(own) ? admit(own, adapter) : own;
    putUnsentSend(stored); // after its files, so that no restart finds it without them
    await adapter.disk.settle?.(stored);
  } catch (failure) {
    // It holds its files itself again: a restart would miss those for which there was no room.
    if (isUnstored(own)) keepUndelivered(own, failure, adapter);
    adapter.disk.forget(own);
    return;
  }
  if (stopHolding(own) && own.state === "failed") adapter.notDelivered(own);
}

async function readFiles(entry: UnsentSend): Promise<UnsentSend> {
  const unreadable = new Map<string, string>();
  const attachments = await Promise.all(
    entry.payload.attachments.map(async (file) => {
      const read = (await file.reading) ?? file;
      if (typeof read !== "string") return read;
      unreadable.set(file.id, read);
      return file;
    }),
  );
  return leaveOut({ ...entry, payload: { ...entry.payload, attachments } }, unreadable);
}

/** The files that not even an empty outbox could hold, beside those before them. */
function oversized({ payload }: UnsentSend): Reasons {
  const limit = attachmentSizeLabel(OUTBOX_MAX_BYTES);
  const reasons = new Map<string, string>();
  let room = OUTBOX_MAX_BYTES;
  for (const { id, name, contentBase64 } of payload.attachments) {
    const bytes = (contentBase64.length * 3) / 4;
    if (bytes < room) room -= bytes;
    else reasons.set(id, t("{name} (over {limit})", { name, limit }));
  }
  return reasons;
}

function admit(entry: UnsentSend, { disk }: UnsentSendsAdapter): UnsentSend {
  const admitted = disk.admit(entry);
  if (admitted === false) throw tooMany();
  return admitted === true ? entry : admitted;
}

/** A message can be taken back until its request begins. */
export function discardUnsentSend(entry: UnsentSend): void {
  if (findUnsentSend(entry)?.state === "pending") return;
  removeUnsentSends(({ clientNonce }) => clientNonce === entry.clientNonce);
  // The next ones of its chat may have waited for its files.
  if (stopHolding(entry)) void sendWaitingMessages();
}
