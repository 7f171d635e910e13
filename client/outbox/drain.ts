import { retryDelayMs } from "#shared/net/failures.ts";
import { isImageInputConfirmation } from "#shared/runs/send-errors.ts";
import { createListeners } from "#shared/state/listeners.ts";
import { leaveOut, lostFiles } from "./left-out-files.ts";
import {
  awaitsEcho,
  findUnsentSend,
  isInScope,
  isUnstored,
  listUnsentSends,
  outboxAdapter,
  outboxEpoch,
  putUnsentSend,
  removeUnsentSends,
} from "./outbox.ts";
import { deliverSend } from "./send-requests.ts";
import { stateAfterFailure } from "./state-after-failure.ts";
import {
  type EntryRequest,
  FilesLost,
  type UnsentSend,
  type UnsentSendsAdapter,
} from "./unsent-send.ts";

let running: Promise<void> | undefined;
/** Asked for while a drain was running. */
let nextPass: { isForced: boolean; epoch: number } | undefined;

const deliveredListeners = createListeners<[entry: UnsentSend]>();

/** The listener hears of every message that the server has accepted. */
export const subscribeDelivered = deliveredListeners.subscribe;

/**
 * Delivers what waits, the oldest first, as long as the server can be reached. A forced call tries
 * at least one message. There is never more than one delivery at a time.
 */
export function sendWaitingMessages(isForced = false): Promise<void> {
  if (!running) return (running = drain(isForced));
  nextPass = { isForced: isForced || (takeNextPass() ?? false), epoch: outboxEpoch() };
  return running;
}

/** Resolves when no delivery is running any more. Starts none. */
export const whenDelivered = async (): Promise<void> => running?.catch(() => {});

/** Whether the next pass is forced; nothing when none was asked for. */
function takeNextPass(): boolean | undefined {
  const request = nextPass;
  nextPass = undefined;
  return request?.epoch === outboxEpoch() ? request.isForced : undefined;
}

async function drain(isForced: boolean) {
  try {
    let pass: boolean | undefined = isForced;
    while (pass !== undefined) {
      await runPass(pass);
      pass = takeNextPass();
    }
  } finally {
    running = undefined;
    // Left over when a listener made this drain fail.
    const pass = takeNextPass();
    if (pass !== undefined) void sendWaitingMessages(pass);
  }
}

async function runPass(isForced: boolean) {
  const adapter = outboxAdapter();
  if (!adapter) return;
  for (let mayTry = isForced; mayTry || adapter.serverReachable(); mayTry = false) {
    const entry = findNext();
    if (!entry || !(await deliver(entry, adapter))) return;
  }
}

/** The oldest that may leave. None overtakes another one of its chat that is still being stored. */
function findNext(): UnsentSend | undefined {
  const held = new Set<string>();
  for (const entry of listUnsentSends()) {
    const { originThreadKey } = entry.payload;
    if (entry.state !== "queued" || !isInScope(entry) || held.has(originThreadKey)) continue;
    if (!isUnstored(entry)) return entry;
    held.add(originThreadKey);
  }
  return undefined;
}

/** False when the server can't be reached or asks for a pause. */
async function deliver(queued: UnsentSend, adapter: UnsentSendsAdapter): Promise<boolean> {
  const entry: UnsentSend = { ...queued, state: "pending" };
  const request: EntryRequest = async (procedure, input, options) => {
    if (!isInScope(entry)) throw new Error("Session changed");
    return adapter.request(procedure, input, options, entry.spaceId);
  };
  let acceptedSeq: number | undefined;
  try {
    putUnsentSend(entry);
    const attachments = (await adapter.disk.hydrate(entry)) ?? entry.payload.attachments;
    acceptedSeq = await deliverSend({ ...entry.payload, attachments }, entry, request);
  } catch (error) {
    // The chat may have shown the server's copy before this.
    return !isInScope(entry) || !findUnsentSend(entry) || keepUndelivered(entry, error, adapter);
  }
  if (isInScope(entry)) settle({ ...entry, acceptedSeq });
  return true;
}

function settle(entry: UnsentSend) {
  if (awaitsEcho(entry)) putUnsentSend(entry);
  else removeUnsentSends(({ clientNonce }) => clientNonce === entry.clientNonce);
  deliveredListeners.notify(entry);
}

/** Leaves the message in the state that the failure puts it in. False when a pause is needed. */
export function keepUndelivered(entry: UnsentSend, failure: unknown, adapter: UnsentSendsAdapter) {
  const undelivered: UnsentSend =
    failure instanceof FilesLost
      ? leaveOut(entry, lostFiles(failure.files))
      : {
          ...entry,
          state: stateAfterFailure(failure),
          error: adapter.errorText(failure),
          imageConfirmation: isImageInputConfirmation(failure),
        };
  putUnsentSend(undelivered);
  if (undelivered.state !== "queued") {
    adapter.notDelivered(undelivered, failure);
    return true;
  }
  // Only a server that comes back starts the next pass, and this one isn't away.
  if (adapter.serverReachable()) sendAfterPause(retryDelayMs(failure, 0));
  return false;
}

/** For a server that doesn't say for how long it wants to be left alone. */
const PAUSE_MS = 5000;

let pause: ReturnType<typeof setTimeout> | undefined;

function sendAfterPause(askedMs: number) {
  clearTimeout(pause);
  pause = setTimeout(() => void sendWaitingMessages(), askedMs > 0 ? askedMs : PAUSE_MS);
}
