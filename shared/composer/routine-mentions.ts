/*
 * Gathers look-ups in a queue and flushes it in a microtask that the first of them schedules, so
 * calls made in one synchronous run share requests. A few go out singly; more go in chunks, one
 * chunk after the other, and whatever a chunk leaves unanswered falls back to single requests.
 * Each queued look-up carries its own resolve and reject, so an abort settles that caller alone
 * while the shared request runs on for the others.
 */
import { ROUTINE_MENTION_BATCH_MAX } from "#contract/work/routine-limits.ts";

const BATCH_ABOVE = 4;
const SINGLE_AT_ONCE = 4;

type BatchLookup<Routine> = (
  botIds: string[],
  signal: AbortSignal,
) => Promise<readonly { botId: string; routines: Routine[] }[]>;
type SingleLookup<Routine> = (botId: string, signal?: AbortSignal) => Promise<Routine[]>;

interface Lookup<Routine> {
  botId: string;
  signal: AbortSignal | undefined;
  resolve: (routines: Routine[]) => void;
  reject: (reason: unknown) => void;
}

/**
 * Turns look-ups of one bot's routines that are made at the same time into few requests. A look-up
 * that is aborted fails at once; its request is given up when nobody waits for it any more.
 */
export function createRoutineMentionBatcher<Routine>(
  lookUpBatch: BatchLookup<Routine>,
  lookUpSingle: SingleLookup<Routine>,
): (botId: string, signal?: AbortSignal) => Promise<Routine[]> {
  let queue: Lookup<Routine>[] = [];

  async function flush() {
    const waiting = queue.filter(isWanted);
    // Emptied before the first await, so a look-up that arrives during the requests becomes first
    // in the queue again and schedules its own flush.
    queue = [];
    if (waiting.length <= BATCH_ABOVE) {
      await lookUpSingly(waiting);
      return;
    }
    for (let start = 0; start < waiting.length; start += ROUTINE_MENTION_BATCH_MAX) {
      // Filtered again because callers may have aborted while earlier chunks were being awaited.
      const chunk = waiting.slice(start, start + ROUTINE_MENTION_BATCH_MAX).filter(isWanted);
      if (chunk.length > 0) await lookUpChunk(chunk);
    }
  }

  async function lookUpChunk(chunk: Lookup<Routine>[]) {
    // Callers asking for the same bot share one id in the request; all of them are resolved from
    // `found` afterwards.
    const botIds = [...new Set(chunk.map(({ botId }) => botId))];
    const { signal, dispose } = whenAllAborted(chunk.map((lookup) => lookup.signal));
    const found = new Map<string, Routine[]>();
    try {
      for (const { botId, routines } of await lookUpBatch(botIds, signal)) {
        found.set(botId, routines);
      }
    } catch {
      // Then all are looked up one by one.
    } finally {
      // The callers' signals can outlive this batch, so the listeners must go whether it succeeded
      // or failed.
      dispose();
    }
    for (const { botId, resolve } of chunk) {
      const routines = found.get(botId);
      // An empty array is truthy, so a bot without routines counts as answered and isn't asked for
      // again.
      if (routines) resolve(routines);
    }
    await lookUpSingly(chunk.filter(({ botId }) => !found.has(botId)));
  }

  async function lookUpSingly(lookups: Lookup<Routine>[]) {
    // All workers draw from this one iterator, which hands each look-up to exactly one of them.
    // Separate iterators would send every request four times.
    const left = lookups.values();
    const work = async () => {
      for (const { botId, signal, resolve, reject } of left) {
        // Its promise was already rejected by the abort listener.
        if (signal?.aborted) continue;
        try {
          resolve(await lookUpSingle(botId, signal));
        } catch (error) {
          reject(error);
        }
      }
    };
    await Promise.all(Array.from({ length: SINGLE_AT_ONCE }, work));
  }

  return (botId, signal) =>
    new Promise((resolve, reject) => {
      const giveUp = () => reject(signal?.reason ?? new Error("Request aborted."));
      if (signal?.aborted) {
        giveUp();
        return;
      }
      signal?.addEventListener("abort", giveUp, { once: true });
      const settle =
        <Value>(how: (value: Value) => void) =>
        (value: Value) => {
          signal?.removeEventListener("abort", giveUp);
          how(value);
        };
      queue.push({ botId, signal, resolve: settle(resolve), reject: settle(reject) });
      if (queue.length === 1) queueMicrotask(() => void flush());
    });
}

const isWanted = ({ signal }: { signal: AbortSignal | undefined }) => !signal?.aborted;

/** Never aborts when one of the callers can't. */
function whenAllAborted(signals: readonly (AbortSignal | undefined)[]) {
  const controller = new AbortController();
  // A caller without a signal leaves `undefined` in the set, and that entry keeps `every` from
  // ever being true.
  const distinct = new Set(signals);
  const check = () => {
    if ([...distinct].every((signal) => signal?.aborted)) controller.abort();
  };
  for (const signal of distinct) signal?.addEventListener("abort", check);
  return {
    signal: controller.signal,
    dispose: () => {
      for (const signal of distinct) signal?.removeEventListener("abort", check);
    },
  };
}
