/*
 * These tests drive an opened thread screen against a service that each test gets for itself, and
 * compare the texts on the screen with what was sent. Messages go in through `send` and `talk`,
 * and `openLoaded` opens a screen and waits for its first snapshot. Order matters throughout: a
 * fault has to be set before the call that it is meant for, and a held call stays open until
 * `release`. What arrives by events or from the server is polled for, while what must hold at once
 * is checked without waiting.
 */
import { beforeAll, beforeEach, expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { selectSpace } from "#client/session/space.ts";
import { setResponseStreamingPreference } from "#client/stores/response-streaming.ts";
// oxlint-disable-next-line no-restricted-imports -- what that service writes
import { longText } from "#service/agent/texts.ts";
import { watchCalls } from "#tests/network.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { openThread, textsOf } from "./open-thread.fixture.ts";

// Vitest moves this call above the imports, so the modules loaded there already get the router of
// the tests.
vi.mock("expo-router", () => import("#tests/router.ts"));

type Screen = ReturnType<typeof openThread>;

const service = serviceForEachTest({ pace: 0.05 });
let botId: string;
let otherBotId: string;

// With streaming on, a reply's text can be seen while it is still being written, which the tests
// of half-written replies need.
beforeAll(() => setResponseStreamingPreference("on"));
// The ids are read anew before each test, as the service is a new one and one test removes its
// bot.
beforeEach(async () => {
  const { current } = await rpc("spaces/list");
  botId = current.bots[0]!.id;
  otherBotId = current.bots[1]!.id;
});

/**
 * It is never reset, so no two sends in this run share a nonce, even across tests.
 */
let nonce = 0;
const send = (text: string) =>
  rpc("threads/send", { botId, text, clientNonce: `nonce ${(nonce += 1)}` });

/**
 * Polls every 10 ms until the result is truthy, and throws when the time is up; an awaited call
 * may therefore run many times.
 */
const until = (isSo: () => unknown) => vi.waitUntil(isSo, { interval: 10 });

/** Fills the thread with more messages than one page of the server holds. */
async function talk(from: number, to: number) {
  // Each send is awaited before the next, so the numbers in the texts follow the order in the
  // thread.
  for (let number = from; number <= to; number += 1) await send(`silence ${number}`);
  // The wait for the run to end keeps a later step from meeting a thread that is still at work.
  await until(async () => (await rpc("threads/get", { botId })).run === null);
}

/**
 * Both ends are included: `counted(21, 50)` gives 30 texts, the size of the page that a thread
 * opens with here.
 */
const counted = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => `silence ${from + index}`);
const shownTexts = (screen: Screen) => textsOf(screen.now.visibleMessages);
/** Also what isn't rendered yet. */
const loadedTexts = (screen: Screen) => textsOf(screen.now.history.snapRef.current?.messages);

/**
 * The viewport is 500 high, so `scrolledTo(4500, 5000)` is the very bottom and `scrolledTo(400,
 * 1000)` leaves 100 below.
 */
const scrolledTo = (y: number, content: number) => ({
  nativeEvent: {
    contentOffset: { x: 0, y },
    contentSize: { width: 300, height: content },
    layoutMeasurement: { width: 300, height: 500 },
  },
});

/**
 * Asks the server rather than the screen, so it tells whether the mark has really arrived there.
 */
const isUnread = async () => {
  const { current } = await rpc("spaces/list");
  return current.bots.find(({ id }) => id === botId)?.unread;
};

/**
 * Returns once there is a snapshot with a cursor. That may be before a jump has opened its window
 * or an error has been set, so tests wait for those themselves.
 */
async function openLoaded(messageId?: string) {
  const screen = openThread({ botId, ...(messageId && { messageId }) });
  await until(() => screen.now.history.snap?.cursor !== undefined);
  return screen;
}

test("a reply streams in, and a reload in its middle loses nothing", async () => {
  const first = await openLoaded();
  await send("long");
  // The ids are joined by ",", so equality with one id means that this bot alone is writing.
  await until(() => first.now.history.composingBots === botId);
  first.unmount();
  // While this answer is held, the second screen has nothing but the saved copy to show. Without
  // it, the saved state could pass unseen.
  await service.fault({ procedure: "threads/get", held: true });
  const second = openThread({ botId });
  await until(() => second.now.history.showingSaved);
  await service.release();
  // Both conditions are needed: the reply has to be finished, and the thread has to be the
  // server's, not the copy.
  await until(() => second.now.history.snap?.run === null && !second.now.history.showingSaved);
  const { messages } = await rpc("threads/get", { botId });
  expect(textsOf(second.now.history.snap?.messages)).toEqual(textsOf(messages));
  expect(second.now.history.composingBots).toBe("");
});

test("another thread in the same screen shows nothing of the one before", async () => {
  const screen = await openLoaded();
  const before = shownTexts(screen);
  screen.rerender({ botId: otherBotId });
  // No waiting here: the old thread has to be gone as soon as the rerender returns, not only when
  // the new one has loaded.
  expect(screen.now.history.snap).toBeNull();
  await until(() => screen.now.history.snap?.botId === otherBotId);
  expect(shownTexts(screen)).not.toEqual(before);
});

test("a thread is shown, but not saved, while nobody knows whose it is", async () => {
  await service.fault({ procedure: "me", status: 500, times: 9 });
  // `Object.keys` gives a list of its own, so removing entries inside the loop skips none. With
  // the stored scope gone and `me` failing, no owner can be found.
  for (const key of Object.keys(localStorage)) {
    if (key.includes("integrations-scope")) localStorage.removeItem(key);
  }
  const screen = await openLoaded();
  expect(screen.now.history.snapshotOrigin.current).toBeNull();
});

test("older pages join without a gap, though a refresh comes between", async () => {
  await talk(1, 50);
  const screen = await openLoaded();
  await expect.poll(() => shownTexts(screen)).toEqual(counted(21, 50));
  await service.fault({ procedure: "threads/messages", held: true });
  // Deliberately not awaited. This page was asked for while 21 to 50 were shown, and it is
  // answered only after the refresh has moved the window to 25 to 54. Simply put in front, it
  // would leave out 21 to 24.
  const older = screen.now.paging.loadOlderMessages();
  await talk(51, 54);
  await screen.now.sync.refresh();
  await expect.poll(() => shownTexts(screen)).toEqual(counted(25, 54));
  await service.release();
  await older;
  // Only the last 54 are compared, as the page may also bring messages from before "silence 1".
  await expect.poll(() => shownTexts(screen).slice(-54)).toEqual(counted(1, 54));

  await screen.now.sync.refresh();
  const { snapRef } = screen.now.history;
  // `!= null` also ends the loop on undefined. Dropping the first two texts, instead of taking the
  // last 54, also proves that no message was loaded twice.
  while (snapRef.current?.olderCursor != null) await screen.now.paging.loadOlderMessages();
  await expect.poll(() => shownTexts(screen).slice(2)).toEqual(counted(1, 54));
});

test("a refresh takes older messages away only from a reader at the newest end", async () => {
  await talk(1, 30);
  const screen = await openLoaded();
  // The reader is now away from the newest end, so the refresh has to keep all 40 messages,
  // although a page holds 30.
  screen.now.scroll.behavior.current.onUserScroll(500);
  await talk(31, 40);
  await screen.now.sync.refresh();
  await expect.poll(() => shownTexts(screen)).toEqual(counted(1, 40));
  // Back at the newest end, the next refresh may cut the thread down to one page, 11 to 40.
  screen.now.scroll.behavior.current.jumpToLatest();
  await screen.now.sync.refresh();
  await expect.poll(() => shownTexts(screen)).toEqual(counted(11, 40));
});

test("messages that were missed for good can still be loaded", async () => {
  await talk(1, 40);
  const screen = await openLoaded();
  await screen.now.paging.loadOlderMessages();
  // In the background the thread isn't followed, so 41 to 90 are missed. The newest page begins at
  // 61 and doesn't touch the loaded messages, which end at 40; those have to go, or a hidden gap
  // would remain.
  screen.rerender({ botId, foreground: false });
  await talk(41, 90);
  await screen.now.sync.refresh();
  await expect.poll(() => shownTexts(screen)).toEqual(counted(61, 90));
  await screen.now.paging.loadOlderMessages();
  await expect.poll(() => shownTexts(screen)).toEqual(counted(31, 90));
});

test("a jump opens a window that grows until it joins the newest messages", async () => {
  await talk(1, 70);
  // The target is taken from an older page, so that its window starts with a gap between it and
  // the newest messages.
  const { messages } = await rpc("threads/messages", { botId, before: 60 });
  const target = messages[10]!;
  const screen = await openLoaded(target.id);
  await until(() => screen.now.scroll.pinnedWindow);
  expect(screen.now.scroll).toMatchObject({ pinnedWindow: { messageId: target.id } });

  const { pinnedListHandlers } = screen.now.paging;
  screen.now.scroll.layoutJumpRow(target.id, 400, 5);
  // The row lies at 400 and the list goes to 376, which leaves 24 free above the message.
  expect(screen.now.history.pinnedScrollMetrics.current.offset).toBe(376);
  pinnedListHandlers.onScrollBeginDrag?.(scrolledTo(376, 1000));
  // Each round reports a list that is 500 higher and scrolled to 100 above its end, which asks for
  // the next newer page. The limit inside allows eight rounds, 1000 to 4500, so a window that
  // never joins fails instead of looping on.
  for (let height = 1000; screen.now.scroll.pinnedNewerCursor !== null; height += 500) {
    expect(height).toBeLessThan(5000);
    pinnedListHandlers.onScroll?.(scrolledTo(height - 600, height));
    await until(() => !screen.now.history.loadingNewerContent.current);
  }
  await expect.poll(() => shownTexts(screen).slice(-70)).toEqual(counted(1, 70));
  // Joining alone doesn't close the window; the test lets go at the very bottom, and then it
  // closes.
  pinnedListHandlers.onScrollEndDrag?.(scrolledTo(4500, 5000));
  await until(() => !screen.now.scroll.pinnedWindow);
});

/** Jumps to the first message, whose page comes only after this has happened to the thread. */
async function jumpWhile(screen: Screen, happens: () => Promise<unknown>) {
  await service.fault({ procedure: "threads/messages", held: true });
  const reads = watchCalls(/^threads\/get/);
  const messageId = screen.now.visibleMessages[0]!.id;
  const jump = screen.now.sync.applyMessageJump({ botId, messageId });
  // The jump now has its state of the thread but not yet the page around the message, so what
  // happens next is newer than what it took.
  await until(() => reads[0]?.isAnswered);
  await happens();
  await service.release();
  await jump;
}

test("a jump that took an old state of the thread catches up", async () => {
  await talk(1, 40);
  const screen = await openLoaded();
  await jumpWhile(screen, () => talk(41, 42));
  expect(screen.now.scroll.pinnedWindow).not.toBeNull();
  // 40 is compared as well, to show that the new messages follow the old ones directly.
  expect(loadedTexts(screen).slice(-3)).toEqual(counted(40, 42));
});

test("a jump that is still loading gives way to whatever leads to the newest end", async () => {
  await talk(1, 40);
  const screen = await openLoaded();
  // The window must not open afterwards, when the held page finally arrives.
  await jumpWhile(screen, async () => screen.now.sync.showLatest());
  expect(screen.now.history.pinnedAroundRef.current).toBeNull();
  expect(shownTexts(screen).at(-1)).toBe("silence 40");
});

test("a jump in the middle of a reply leaves no hole in it", async () => {
  const screen = await openLoaded();
  const written = () => loadedTexts(screen).at(-1) ?? "";
  // The default is read when `more` is called, so each call waits for text beyond what was there
  // at that moment.
  const more = (before = written()) => until(() => written() !== before);
  await send("long");
  await until(() => written().includes("Part 2"));
  await service.fault({ procedure: "threads/get" });
  await service.fault({ procedure: "threads/get", status: 503 }); // no later refresh fills it
  await jumpWhile(screen, more);
  await more();
  // What is written has to be the exact beginning of the full text; a lost piece would shift all
  // that follows it.
  expect(longText.slice(0, written().length)).toBe(written());
});

test("an older page that adds no height isn't mistaken for the next message", async () => {
  await talk(1, 35);
  const screen = await openLoaded();
  await screen.now.paging.loadOlderMessages();
  const { loadingOlderContent } = screen.now.history;
  // The test reports no new content height after the page, so the flag has to fall without one.
  await expect.poll(() => loadingOlderContent.current).toBe(false);
});

test("a reply that arrives far below older pages is told of", async () => {
  await talk(1, 35);
  const screen = await openLoaded();
  await screen.now.paging.loadOlderMessages();
  // While the flag is up, growth could be put down to the older page, so the reply is sent only
  // afterwards.
  await until(() => !screen.now.history.loadingOlderContent.current);
  const { behavior, liveListHandlers } = screen.now.scroll;
  liveListHandlers.onContentSizeChange?.(300, 5000);
  behavior.current.onUserScroll(500);
  await send("hi");
  await until(() => shownTexts(screen).at(-1)?.startsWith("Hi!"));
  // The 100 of added height come with the reply while the reader is scrolled away, which makes it
  // unread.
  liveListHandlers.onContentSizeChange?.(300, 5100);
  await expect.poll(() => screen.now.scroll.state).toEqual({ detached: true, unread: true });
});

test("a message that can't be opened leaves the newest ones, and says so", async () => {
  const error = "This message is out of reach";
  await service.fault({ procedure: "threads/messages", status: 500, message: error });
  const screen = await openLoaded("some-message");
  // The thread may load before the error is set, and the error has to outlast the loading of the
  // newest messages.
  await until(() => screen.now.error !== "");
  expect(screen.now).toMatchObject({ error, scroll: { pinnedWindow: null } });
  expect(shownTexts(screen)).not.toEqual([]);
});

test("a thread that was deleted elsewhere says so, and one of another space doesn't", async () => {
  const { current, spaces } = await rpc("spaces/list");
  const screen = await openLoaded();
  await selectSpace(spaces.find(({ id }) => id !== current.id)!.id);
  // The server doesn't find the thread from another space either, but that alone must not count as
  // a deletion.
  await expect(screen.now.sync.refresh()).rejects.toThrow("not found");
  expect(screen.now.history.isDeleted).toBe(false);
  await selectSpace(current.id);
  await rpc("bots/remove", { botId, deleteMemories: false });
  await until(() => screen.now.history.isDeleted);
});

test("a reply is marked as read while the thread is in view, and the divider stays", async () => {
  await send("hi");
  // Opened before the reply counts as unread, the thread would have no boundary for a divider.
  await until(isUnread);
  const screen = await openLoaded();
  await until(() => screen.now.read.readSeq !== null);
  const { readSeq } = screen.now.read;
  await send("hi again");
  await until(() => shownTexts(screen).filter((text) => text.startsWith("Hi!")).length === 2);
  await until(async () => !(await isUnread()));
  // The server has the thread as read by now, yet the divider stays where it was when the visit
  // began.
  expect(screen.now.read.readSeq).toBe(readSeq);
  screen.now.read.markCaughtUp();
  await until(() => screen.now.read.readSeq === null);
});

test("a thread that is opened at a message misses nothing that is written meanwhile", async () => {
  const { messages } = await rpc("threads/get", { botId });
  // Were there two calls for the thread, the first would be answered after the message.
  await service.fault({ procedure: "threads/get", delay: 300 });
  // The page around the message is answered before the thread itself, 100 against 300.
  await service.fault({ procedure: "threads/messages", delay: 100 });
  const screen = await openLoaded(messages[0]!.id);
  await send("silence 1");
  await expect.poll(() => shownTexts(screen)).toContain("silence 1");
});

test("a covered thread goes on from its cursor, and then jumps to the message of a link", async () => {
  const screen = await openLoaded();
  const messageId = screen.now.visibleMessages[0]!.id;
  screen.rerender({ botId, foreground: false });
  await talk(1, 2);
  // The link names its message while the chat is still covered; the jump may start only with the
  // next rerender, which brings the chat back.
  screen.rerender({ botId, foreground: false, messageId });
  screen.rerender({ botId, messageId });
  await until(() => screen.now.scroll.pinnedWindow);
  await expect.poll(() => shownTexts(screen).slice(-2)).toEqual(counted(1, 2));
});

test("a thread that was opened while the server was away is marked as read later", async () => {
  await rpc("threads/markUnread", { botId });
  await service.fault({ procedure: "threads/markRead", status: 503 });
  // The first load fails as well, so the thread appears only through a later attempt, and marking
  // it as read has to be tried again too.
  await service.fault({ procedure: "threads/get", status: 503, delay: 100 });
  await openLoaded();
  await expect.poll(isUnread).toBe(false);
});

test("the error of a page goes once the page has loaded", async () => {
  await talk(1, 35);
  const screen = await openLoaded();
  await service.fault({ procedure: "threads/messages", status: 500 });
  await screen.now.paging.loadOlderMessages();
  await until(() => screen.now.error !== "");
  // The fault was used up by the first attempt, so this one succeeds and has to clear the error.
  await screen.now.paging.loadOlderMessages();
  await expect.poll(() => screen.now.error).toBe("");
});
