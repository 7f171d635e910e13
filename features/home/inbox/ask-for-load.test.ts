/*
 * Checks how loads of the inbox are shared, spaced out after failures and overtaken. A spy on
 * `fetch` counts the requests for the space list, and the store shows what came of them. Every
 * test makes its own store, and since failures are counted per store, none inherits a pause from
 * another. The last test runs on fake time with canned answers, so that pauses of several seconds
 * can be measured without waiting for them.
 */
import { setTimeout } from "node:timers/promises";
import { afterEach, expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { selectSpace } from "#client/session/space.ts";
import { onChatNews } from "#client/stores/chat-news.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { updateChat } from "../organize/chat-changes.ts";
import { askForLoad, hurryLoad } from "./ask-for-load.ts";
import { createInboxStore } from "./inbox-store.ts";

const service = serviceForEachTest({ upTo: "space" });

// Fake timers left on would stall the real waits of the next test, and a spy left on would carry
// its calls over.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * Needs a spy on `fetch` to be in place, since `vi.mocked` changes just the type. Requests for
 * other procedures don't count.
 */
const loads = () =>
  vi
    .mocked(fetch)
    .mock.calls.filter(([url]) => typeof url === "string" && url.endsWith("spaces/list")).length;

test("requests share a load, and press no server that refuses", async () => {
  vi.spyOn(globalThis, "fetch");
  const store = createInboxStore();
  await Promise.all([askForLoad(store), askForLoad(store), askForLoad(store)]);
  expect(loads()).toBe(1);

  await service.fault({ procedure: "spaces/list", status: 503, times: 2 });
  expect(await askForLoad(store)).toBe(true); // it may be of use to try again
  for (let times = 0; times < 10; times += 1) void askForLoad(store);
  // One failure makes a pause of 500 * 2 = 1000 ms, so after 300 ms the ten requests still wait
  // and the count stays at 2.
  await setTimeout(300);
  expect(loads()).toBe(2);
  hurryLoad(store);
  await askForLoad(store);
  expect(store.read().failure).toBeNull();
});

test("what is refused for a space that was left meanwhile doesn't look like the end of the session", async () => {
  const { spaces } = await rpc("spaces/list");
  const store = createInboxStore();
  vi.spyOn(globalThis, "fetch");
  await service.fault({ procedure: "spaces/list", status: 401, held: true });
  const loading = askForLoad(store);
  // The request has to be on its way before the space changes, or it wouldn't be one for the space
  // that was left.
  await vi.waitFor(() => expect(loads()).toBe(1));
  await selectSpace(spaces.find(({ id }) => id !== service.spaceId)!.id);
  await service.release();
  expect([await loading, store.read().failure]).toEqual([undefined, null]); // and the poll goes on
});

test("whoever waits for the list after a change shares the load that the news have asked for", async () => {
  const store = createInboxStore();
  await askForLoad(store);
  vi.spyOn(globalThis, "fetch").mockClear();
  const stop = onChatNews(() => void askForLoad(store));
  await updateChat(store, "bot", store.read().bots[0]!, { notifyOnFinish: false });
  stop();
  // The listener and `updateChat` ask within the short wait that the coalescer makes before it
  // loads, hence one load and not two.
  expect([loads(), store.read().bots[0]?.notifyOnFinish]).toEqual([1, false]);
});

test("a change doesn't wait for an older load that hangs", async () => {
  const store = createInboxStore();
  await askForLoad(store);
  vi.spyOn(globalThis, "fetch").mockClear();
  await service.fault({ procedure: "spaces/list", held: true });
  const hanging = askForLoad(store);
  // Until `overtake` is set, `hurryLoad` begins no second load. A load that shows as running is
  // past that point.
  await vi.waitFor(() => expect(store.read().isLoading).toBe(true));
  const changing = updateChat(store, "bot", store.read().bots[0]!, { notifyOnFinish: false });
  await Promise.all([changing, hanging]);
  expect([store.read().bots[0]?.notifyOnFinish, loads()]).toEqual([false, 2]);
  await service.release();
});

test("the pause after failures grows, is forgotten in time, and never holds up a person who waits", async () => {
  const store = createInboxStore();
  await askForLoad(store);
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "Date"] });
  const answers = vi.spyOn(globalThis, "fetch");
  answers.mockImplementation(async () => new Response(null, { status: 503 }));
  async function loadsWithin(milliseconds: number) {
    answers.mockClear();
    // The async form lets promise callbacks run between the timers, which the chain of pause,
    // request and outcome depends on.
    await vi.advanceTimersByTimeAsync(milliseconds);
    return loads();
  }
  const ask = () => void askForLoad(store);

  ask();
  expect(await loadsWithin(10)).toBe(1);
  ask();
  // After one failure the pause is 1000 ms, counted from the end of the last load: nothing within
  // about 910 ms, one load by 1110 ms.
  expect([await loadsWithin(900), await loadsWithin(200)]).toEqual([0, 1]);
  ask();
  // Two failures in a row make it 500 * 4 = 2000 ms.
  expect(await loadsWithin(1800)).toBe(0);
  hurryLoad(store); // ends the pause
  expect(await loadsWithin(10)).toBe(1);
  // No load is running, so this starts none and merely sets the failures back to 0.
  hurryLoad(store); // spares the next load its pause
  ask();
  expect(await loadsWithin(10)).toBe(1);

  await loadsWithin(15_000);
  ask();
  expect(await loadsWithin(10)).toBe(1);
  ask(); // after one failure again
  // The count began again at 1, which means 1000 ms. Had the earlier failure still counted, the
  // pause would be 2000 ms and nothing would come in this window.
  expect(await loadsWithin(1100)).toBe(1);

  await loadsWithin(15_000);
  answers.mockReturnValue(new Promise(() => {}));
  ask();
  expect(await loadsWithin(10)).toBe(1);
  hurryLoad(store); // leaves the load that hangs
  expect(await loadsWithin(10)).toBe(1);
});
