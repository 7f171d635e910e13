/*
 * Runs a thread subscription on fake timers against small scripted streams and checks when streams
 * open, which events are applied and which have effects. Each test goes through watch, which fills
 * in a caller with head and snapshot at 10, lets the clock run, aborts the caller and waits for
 * the end. Options replace single callbacks. The clock starts at 0, so the expected times are sums
 * of the waits before them.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { abortableDelay } from "../../net/cancellation.ts";
import type { StreamEvent, ThreadPosition } from "./event-delivery.ts";
import { runThreadSubscription, type ThreadSubscription } from "./thread-subscription.ts";

beforeEach(() => void vi.useFakeTimers({ now: 0 }));
afterEach(() => void vi.useRealTimers());

type Options = ThreadSubscription<ThreadPosition, StreamEvent>;

const at = (cursor: number) => ({ threadId: "t", cursor });
const event = (seq: number, type = "message") => ({ type, seq, threadId: "t" });
const failure = (status: number, retryAfterMs?: number) =>
  Object.assign(new Error(), { status, retryAfterMs });
const silence = () => new Promise<never>(() => {});

async function* nothing(): AsyncGenerator<StreamEvent> {}

/** Follows a thread whose head is at 10 for some time, and tells what the caller saw. */
async function watch(
  milliseconds: number,
  stream: (cursor: number) => AsyncIterable<StreamEvent>,
  options: Partial<Options> = {},
) {
  const caller = new AbortController();
  const opened: string[] = [];
  const signals: AbortSignal[] = [];
  const seen = { applied: [] as number[], effects: [] as number[], refreshes: 0, endedAt: -1 };
  const running = runThreadSubscription({
    signal: caller.signal,
    loadInitial: async () => at(10),
    loadHead: () => Promise.reject(new Error("There is a head already")),
    // A snapshot level with the head makes delivery live from the start, so events are applied
    // without a replay.
    currentSnapshot: () => at(10),
    refresh: async () => (seen.refreshes += 1),
    async subscribe(cursor, signal) {
      opened.push(`${cursor} at ${Date.now()}`);
      signals.push(signal);
      return stream(cursor);
    },
    applyEvent: ({ seq }) => seen.applied.push(seq),
    onEvent: ({ seq }) => seen.effects.push(seq),
    ...options,
  }).then(() => (seen.endedAt = Date.now()));
  await vi.advanceTimersByTimeAsync(milliseconds);
  caller.abort();
  await running;
  // Each signal recorded by the subscribe above must be aborted by now, or its stream would
  // outlive the subscription.
  expect(signals.filter(({ aborted }) => !aborted)).toEqual([]);
  return { ...seen, opened };
}

test("a stream that keeps ending is reopened ever more slowly, each time after a refresh", async () => {
  // The waits are 250, 500, 1000, 2000, 4000 and then 5000 twice, where the doubling is capped.
  // The eighth refresh follows the stream opened at 17750.
  const { opened, refreshes } = await watch(18_000, nothing);
  expect(opened).toEqual(
    [0, 250, 750, 1750, 3750, 7750, 12_750, 17_750].map((time) => `10 at ${time}`),
  );
  expect([refreshes, vi.getTimerCount()]).toEqual([8, 0]);
});

test("an event starts the back-off over, and a failing callback doesn't bring it again", async () => {
  const { opened } = await watch(
    600,
    async function* (cursor) {
      yield event(cursor + 1);
    },
    {
      // The cursor moves before the event is applied, so the next stream opens at 11 although this
      // throws.
      applyEvent: () => {
        throw new Error("Broken");
      },
    },
  );
  expect(opened).toEqual(["10 at 0", "11 at 250", "12 at 500"]);
});

test("heartbeats keep a stream open, and a silent one is left although it never closes", async () => {
  const seen = await watch(134_000, async function* (cursor) {
    yield event(cursor + 1);
    // A heartbeat restarts the 45-second limit, so silence is noticed at 88000 + 45000 = 133000,
    // and a wait of 250 follows. Its number 99 doesn't move the cursor.
    for (let beats = 0; beats < 2; beats++) {
      await abortableDelay(44_000);
      yield event(99, "heartbeat");
    }
    await silence();
  });
  expect(seen).toMatchObject({
    opened: ["10 at 0", "11 at 133250"],
    applied: [11, 12],
    effects: [11, 12],
  });
});

test("the longest hint of the server is obeyed once, up to five minutes", async () => {
  // Stream and refresh fail in the same round, and the larger hint wins, cut to 300000. With the
  // hints used up, the next wait is the back-off, doubled to 500 meanwhile.
  const hints = [600_000, 10_000];
  const refuse = () => {
    throw failure(429, hints.shift());
  };
  const { opened } = await watch(301_000, refuse, { refresh: async () => refuse() });
  expect(opened).toEqual(["10 at 0", "10 at 300000", "10 at 300500"]);
});

test("the head is asked for until there is one", async () => {
  const { opened } = await watch(1800, nothing, {
    loadInitial: () => Promise.reject(failure(503)),
    // The requests at 0, 250 and 750 find no head, and the fourth at 1750 does.
    loadHead: async () => (Date.now() < 1000 ? null : at(7)),
  });
  expect(opened).toEqual(["7 at 1750"]);
});

// A refresh comes after a stream has ended, so its refusal is the one case here that opens a
// stream first.
test.each<[string, Partial<Options>, string[]]>([
  ["a caller that has left", { signal: AbortSignal.abort(), loadInitial: silence }, []],
  ["a thread that is gone", { loadInitial: () => Promise.reject(failure(404)) }, []],
  ["a refused stream", { subscribe: () => Promise.reject(failure(403)) }, []],
  ["a refused refresh", { refresh: () => Promise.reject(failure(401)) }, ["10 at 0"]],
])("%s ends the subscription at once", async (_, options, opened) => {
  expect(await watch(10_000, nothing, options)).toMatchObject({ opened, endedAt: 0 });
});

test.each(["loadInitial", "subscribe", "refresh"])(
  "the caller can leave while %s hangs",
  async (name) => {
    expect(await watch(100, nothing, { [name]: silence })).toMatchObject({ endedAt: 100 });
    expect(vi.getTimerCount()).toBe(0);
  },
);

test.each([
  [8, "8 at 750", [9, 10, 11, 12, 13, 14, 15]],
  [14, "12 at 750", [15]],
])(
  "a late snapshot at %i gets each event once, and no effect comes twice",
  async (cursor, replay, applied) => {
    // With no snapshot at first, 11 and 12 have their effects and aren't applied. The refresh at
    // 250 still gives nothing, the one at 750 gives a snapshot, and the replay opens at the
    // smaller of its cursor and 12.
    let snapshot: ThreadPosition | null = null;
    const seen = await watch(
      2000,
      async function* (after) {
        for (let seq = after + 1; seq <= (snapshot ? 15 : 12); seq++) yield event(seq);
        await silence();
      },
      {
        currentSnapshot: () => snapshot,
        refresh: async () => (snapshot = Date.now() < 500 ? null : at(cursor)),
      },
    );
    expect(seen).toMatchObject({
      opened: ["10 at 0", replay],
      applied,
      effects: [11, 12, 13, 14, 15],
    });
    expect(vi.getTimerCount()).toBe(0);
  },
);

test("the stream may come from a generator", async () => {
  const seen = await watch(100, nothing, {
    async *subscribe(cursor) {
      yield event(cursor + 1);
      await silence();
    },
  });
  expect(seen.effects).toEqual([11]);
});

test("an event of another thread has its effects, and is not applied", async () => {
  const seen = await watch(100, async function* () {
    yield { ...event(11), threadId: "other" };
  });
  expect(seen).toMatchObject({ applied: [], effects: [11] });
});
