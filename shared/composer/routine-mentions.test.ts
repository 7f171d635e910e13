/*
 * Checks the look-up batcher against two mocked requests, one for many bots and one for a single
 * bot, and judges it by the calls those mocks record. The cases cover how look-ups split into
 * batches, the fallback to single requests, and when the signal of a shared batch aborts.
 */
import { expect, test, vi } from "vitest";
import { createRoutineMentionBatcher } from "./routine-mentions.ts";

const bots = (count: number) => Array.from({ length: count }, (_, index) => `b${index}`);

function batcher(answer = (botIds: string[]) => botIds) {
  const batch = vi.fn<
    (botIds: string[], signal: AbortSignal) => Promise<{ botId: string; routines: string[] }[]>
  >(async (botIds) => answer(botIds).map((botId) => ({ botId, routines: [`of ${botId}`] })));
  const single = vi.fn<(botId: string) => Promise<string[]>>(async (botId) => [`of ${botId}`]);
  const lookUp = createRoutineMentionBatcher<string>(batch, single);
  return { batch, single, lookUp };
}

// Three look-ups stay within the threshold of four and go out singly. 250 are cut into batches of
// 100, 100 and 50.
test.each([
  [3, [], 3],
  [5, [5], 0],
  [250, [100, 100, 50], 0],
])("%i look-ups make batches of %j and %i single requests", async (count, batches, singles) => {
  const { batch, single, lookUp } = batcher();
  const found = await Promise.all(bots(count).map((botId) => lookUp(botId)));
  expect(found).toEqual(bots(count).map((botId) => [`of ${botId}`]));
  expect(batch.mock.calls.map(([botIds]) => botIds.length)).toEqual(batches);
  expect(single).toHaveBeenCalledTimes(singles);
});

test("what a batch leaves out, or a failed one, is looked up singly", async () => {
  // The answer leaves out b0, which two callers want. The batch names b0 once, but the fallback
  // asks for it once per caller, hence twice.
  const some = batcher((botIds) => botIds.slice(1));
  await Promise.all(["b0", ...bots(5)].map((botId) => some.lookUp(botId)));
  expect(some.batch.mock.calls[0]?.[0]).toEqual(bots(5));
  expect(some.single.mock.calls.map(([botId]) => botId)).toEqual(["b0", "b0"]);

  const none = batcher(() => {
    throw new Error("No");
  });
  // Only the first single request fails, so the other four must still be fulfilled.
  none.single.mockRejectedValueOnce(new Error("Gone"));
  const found = await Promise.allSettled(bots(5).map((botId) => none.lookUp(botId)));
  expect(found.map(({ status }) => status)).toEqual(["rejected", ...Array(4).fill("fulfilled")]);
});

test("a batch is given up only when nobody waits for it", async () => {
  const { batch, lookUp } = batcher();
  batch.mockReturnValue(new Promise(() => {}));
  const [one, other] = [new AbortController(), new AbortController()];
  const reason = new Error("Left the chat");
  // b0 waits on `other`, b1 to b4 on `one`; aborting `one` therefore leaves a single waiter.
  const lookups = bots(5).map((botId, index) => lookUp(botId, (index > 0 ? one : other).signal));
  const settled = Promise.allSettled(lookups);
  // The batch is sent from a microtask. Aborting before that would drop the look-ups from the
  // queue instead of testing a running batch.
  await vi.waitFor(() => expect(batch).toHaveBeenCalled());
  one.abort(reason);
  expect(batch.mock.calls[0]?.[1].aborted).toBe(false);
  other.abort(reason);
  expect(batch.mock.calls[0]?.[1].aborted).toBe(true);
  expect(await settled).toEqual(bots(5).map(() => ({ status: "rejected", reason })));
  await expect(lookUp("b0", one.signal)).rejects.toBe(reason);
});
