/*
 * Runs the store of computer jobs under fake timers, with scripted answers to its list request,
 * and records when each request was made. The cases cover the polling pace, a list that arrives
 * after a newer change, and answers that arrive once the watch has ended.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { ComputerUpdate } from "#contract/computers/computer.ts";
import { createComputerUpdates } from "./computer-updates.ts";

const job: ComputerUpdate = {
  id: "job",
  botId: "bot",
  name: "Ada",
  mode: "team",
  action: "recover",
  status: "running",
  stage: "preparing",
};

// The clock starts at 0, so the recorded times read as milliseconds since the watch began.
beforeEach(() => void vi.useFakeTimers({ now: 0 }));
afterEach(() => void vi.useRealTimers());

function watch(answers: (ComputerUpdate[] | Promise<ComputerUpdate[]> | Error)[]) {
  const askedAt: number[] = [];
  const store = createComputerUpdates({
    async list() {
      askedAt.push(Date.now());
      // Once the script is used up, further requests get an empty list.
      const answer = answers.shift() ?? [];
      if (answer instanceof Error) throw answer;
      return answer;
    },
    start: async () => job,
    dismiss: async () => {},
  });
  return { store, askedAt, stop: store.watch() };
}

const failure = (details: object) => Object.assign(new Error("No"), details);

test("the pace follows the list and the server's wish, and a refusal ends it", async () => {
  const busy = failure({ status: 429, retryAfterMs: 30_000 });
  const { askedAt } = watch([[], [job], busy, [], failure({ status: 403 })]);
  await vi.advanceTimersByTimeAsync(200_000);
  // The empty list waits 15,000 ms, the running job 1500, the 429 its own 30,000, and the next
  // empty list 15,000 again. The 403 at 61,500 ends the polling.
  expect(askedAt).toEqual([0, 15_000, 16_500, 46_500, 61_500]);
});

test("a started job outlasts an older list, and its sheet closes when it is done", async () => {
  const older = Promise.withResolvers<ComputerUpdate[]>();
  const { store } = watch([older.promise]);
  await store.start("bot", "recover");
  // This list was requested before the start, so its emptiness must not remove the new job. The
  // poll 1500 ms later may.
  older.resolve([]);
  await vi.advanceTimersByTimeAsync(0);
  expect(store.getSnapshot()).toEqual({ updates: [job], openId: "job" });
  await vi.advanceTimersByTimeAsync(1500);
  expect(store.getSnapshot()).toEqual({ updates: [], openId: null });
});

test("nothing of a stopped watch arrives", async () => {
  const { store, askedAt, stop } = watch([[job]]);
  const starting = store.start("bot");
  // Stops while the start request is still under way, so its job must not appear nor set off
  // another poll.
  stop();
  await starting;
  await vi.advanceTimersByTimeAsync(60_000);
  expect([store.getSnapshot().updates, askedAt]).toEqual([[], [0]]);
});
