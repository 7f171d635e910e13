import { afterEach, expect, test, vi } from "vitest";
import { postAuth } from "#client/account/auth-request.ts";
import { MAX_MOBILE_RPC_RESPONSE_BYTES } from "#client/api/exchange.ts";
import { captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc } from "#client/api/rpc.ts";
import { loadSessionToken } from "#client/session/session.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { ThreadScrollBehavior } from "../scroll/thread-scroll-behavior.ts";
import { followThread } from "./follow-thread.ts";
import { createEventDuties } from "./live-events.ts";
import { createReadMarks } from "./read-marks.ts";
import type { ThreadSync } from "./sync-context.ts";
import { createThreadHistory } from "./thread-history.ts";

const service = serviceForEachTest({ pace: 0.05 });
let stop = () => {};

// For the whole file: a frame may still be due when a test has ended.
Object.assign(globalThis, {
  requestAnimationFrame: (draw: () => void) => setTimeout(draw, 16),
  cancelAnimationFrame: clearTimeout,
});
afterEach(() => {
  stop();
  vi.unstubAllGlobals();
});

/** A screen without its views. */
function follow() {
  const history = createThreadHistory();
  const { botId } = service;
  const marks = createReadMarks({
    latest: { botId, readOnly: false, visit: { threadKey: botId, focused: true, count: 1 } },
    onRead() {},
    onUnread() {},
  });
  const screen = {
    history,
    scroll: { behavior: { current: new ThreadScrollBehavior() }, setState() {}, follow() {} },
    botId,
    forgetMessage() {},
    readOnly: false,
    foreground: true,
    sessionEpoch: 1,
    activeBotId: { current: botId },
    activeGroupId: { current: undefined },
    readVisibleTarget: marks.readVisibleTarget,
    setExpandedPeerMarkers() {},
    setError: vi.fn<(text: string) => void>(),
    onRefreshed: vi.fn<() => void>(),
    refreshMentionBots: vi.fn<() => void>(),
    markReadIfVisible: vi.fn(marks.markReadIfVisible),
  };
  const sync: ThreadSync = {
    latest: () => screen,
    streamCursor: { current: null },
    eventsDuringJumps: new Set(),
    liveSubscribed: { current: false },
    subscription: { current: 0 },
  };
  stop = followThread(sync, { botId });
  return { screen, sync, shown: () => history.snapRef.current };
}

let nonce = 0;
const send = (text: string) =>
  rpc("threads/send", { botId: service.botId, text, clientNonce: `nonce ${(nonce += 1)}` });

const isRead = async () =>
  (await rpc("bots/list")).some(({ id, unread }) => id === service.botId && !unread);

/** The bot is done, and the screen holds what the server has, once and in order. */
const expectSettled = (shown: ReturnType<typeof follow>["shown"]) =>
  vi.waitFor(async () => {
    const { messages, run } = await rpc("threads/get", { botId: service.botId });
    expect(run).toBeNull();
    expect(messages.at(-1)?.role).toBe("bot");
    const fields = messages.map(({ id, seq, blocks }) => ({ id, seq, blocks }));
    expect(shown()?.messages).toMatchObject(fields);
  });

test("a reply goes on after the server was away in its middle", async () => {
  const { shown, screen } = follow();
  await vi.waitUntil(() => shown()?.cursor !== undefined);
  await send("long");
  await vi.waitUntil(() => shown()?.messages.at(-1)?.id.startsWith("progress:"));
  await service.stop();
  await service.start();
  await send("hi");
  await expectSettled(shown);
  expect(screen.setError).not.toHaveBeenCalled(); // a lost network is no news
  await expect.poll(isRead).toBe(true);
});

test("a reply that came while the connection was lost counts as read", async () => {
  await service.fault({ procedure: "threads/subscribe", status: 503, held: true });
  const { shown } = follow();
  await vi.waitUntil(() => shown()?.cursor !== undefined);
  await expect.poll(isRead).toBe(true);
  await send("hi");
  await expect.poll(isRead).toBe(false);
  await service.release();
  await expectSettled(shown);
  await expect.poll(isRead).toBe(true);
});

test("events are read from a loaded thread on, however late it comes", async () => {
  await service.fault({ procedure: "threads/get", status: 503, times: 2 });
  await service.fault({ procedure: "threads/subscribe", status: 503 });
  const { shown, screen, sync } = follow();
  await vi.waitUntil(() => sync.liveSubscribed.current);
  expect(screen.setError).toHaveBeenCalledWith("Could not reach the server");
  expect(screen.onRefreshed).toHaveBeenCalledWith(service.botId);
  const { cursor } = await rpc("threads/get", { botId: service.botId });
  expect(sync.streamCursor.current).toBe(cursor);
  await send("hi");
  await expectSettled(shown);
});

test("a server that refuses the thread isn't asked again", async () => {
  await service.fault({
    procedure: "threads/get",
    status: 404,
    message: "This chat was not found",
  });
  const { shown, screen, sync } = follow();
  await vi.waitUntil(() => screen.setError.mock.calls.length > 0);
  await new Promise((resolve) => void setTimeout(resolve, 400));
  expect(screen.setError.mock.calls).toEqual([["This chat was not found"]]);
  expect([shown(), sync.liveSubscribed.current]).toEqual([null, false]);
});

test("an ended session is noticed from older pages too, which nothing refreshes", async () => {
  const { shown, screen, sync } = follow();
  await vi.waitUntil(() => sync.liveSubscribed.current);
  screen.history.expandedHistoryThread.current = shown()!.threadId;
  await postAuth(await captureApiRequestContext(), "sign-out", {});
  await expect.poll(loadSessionToken).toBe("");
});

test("a new message without a role is a bot's, and is marked as read", async () => {
  const { screen, sync } = follow();
  createEventDuties(sync, () => {})({ type: "thread.message.created", payload: {} });
  await Promise.resolve();
  expect(screen.markReadIfVisible).toHaveBeenCalledOnce();
});

test("an event over the size limit isn't fetched again once a refresh has passed it", async () => {
  const realFetch = fetch;
  const cursors: number[] = [];
  vi.stubGlobal("fetch", async (url: string, init: RequestInit & { body: string }) => {
    if (!url.endsWith("threads/subscribe")) return realFetch(url, init);
    cursors.push(JSON.parse(init.body).json.cursor);
    if (cursors.at(-1)! > cursors[0]!) return realFetch(url, init);
    if (cursors.length === 1) await send("silence");
    return new Response(new Uint8Array(MAX_MOBILE_RPC_RESPONSE_BYTES + 1));
  });
  follow();
  await vi.waitFor(() => expect(cursors.at(-1)).toBeGreaterThan(cursors[0]!));
});
