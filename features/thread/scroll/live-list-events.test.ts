/*
 * Drives the event handlers of the live list with hand-made scroll events and a real
 * `ThreadScrollBehavior`, and checks when a new message makes the list scroll. `open` sets up a
 * measured list, and its `arrive` stands for growth by a message or an older page. Fake timers let
 * the tests step to the exact millisecond at which a gesture counts as over.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { latestThreadRowKey } from "./latest-row.ts";
import { createLiveListEvents } from "./live-list-events.ts";
import { ThreadScrollBehavior } from "./thread-scroll-behavior.ts";

/**
 * Only the offset varies. The content is 2000 high and the viewport 500.
 */
const scrolledTo = (y: number) => ({
  nativeEvent: {
    contentOffset: { x: 0, y },
    contentSize: { width: 300, height: 2000 },
    layoutMeasurement: { width: 300, height: 500 },
  },
});

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function open() {
  let newest = "m1";
  let isOlderPage = false;
  const behavior = new ThreadScrollBehavior();
  const performScroll = vi.fn<(command: unknown) => void>();
  const { events } = createLiveListEvents({
    behavior,
    performScroll,
    publish() {},
    takeOlderPage: () => isOlderPage,
    isElsewhere: () => false,
    latestRowKey: () => latestThreadRowKey(newest),
  });
  // Layout and content height come first, so the behavior has its measurements before a test
  // begins.
  events.onLayout?.({ nativeEvent: { layout: { width: 300, height: 500 } } });
  events.onContentSizeChange?.(300, 2000);
  // The mock is cleared before the growth, so assertions see no calls left from the setup or an
  // earlier arrival.
  const arrive = (id: string, olderPage = false) => {
    newest = id;
    isOlderPage = olderPage;
    performScroll.mockClear();
    events.onContentSizeChange?.(300, 2100);
  };
  return { events, behavior, performScroll, arrive };
}

test.each([
  { flung: false, after: 200 },
  { flung: true, after: 1000 },
])("a gesture without an end is over after $after ms (flung: $flung)", ({ flung, after }) => {
  const { events, performScroll, arrive } = open();
  // Each event restarts the wait. The clock stands still meanwhile, so it counts from the last
  // `onScroll`: nothing at 199 ms and a scroll at 200, or at 999 and 1000 after a fling.
  events.onScrollBeginDrag?.(scrolledTo(0));
  events.onScrollEndDrag?.(scrolledTo(30));
  if (flung) events.onMomentumScrollBegin?.(scrolledTo(30));
  events.onScroll?.(scrolledTo(40));
  arrive("m2");
  vi.advanceTimersByTime(after - 1);
  // Checks for "smooth" rather than for no call at all, because the handler also passes on an
  // undefined command.
  expect(performScroll).not.toHaveBeenCalledWith("smooth");
  vi.advanceTimersByTime(1);
  expect(performScroll).toHaveBeenCalledWith("smooth");
});

test("scrolling that nobody did doesn't leave the newest end", () => {
  const { events, behavior } = open();
  // No drag came before, so the behavior isn't tracking a gesture and the offset of 900 is
  // dropped.
  events.onScroll?.(scrolledTo(900));
  expect(behavior.state().detached).toBe(false);
});

test("an end that is out of reach without any scrolling isn't followed until it is near again", () => {
  const { events, behavior, performScroll, arrive } = open();
  events.onReachChange?.(scrolledTo(400));
  arrive("m2");
  expect(performScroll).not.toHaveBeenCalledWith("smooth");
  expect(behavior.state()).toEqual({ detached: true, unread: true });
  events.onReachChange?.(scrolledTo(0));
  arrive("m3");
  expect(performScroll).toHaveBeenCalledWith("smooth");
});

test("the growth of an older page is no new message", () => {
  const { performScroll, arrive } = open();
  // The handler returns before it hands over the row key, so "m2" isn't taken as seen. The second
  // arrival with the same id therefore still counts as new.
  arrive("m2", true);
  expect(performScroll).not.toHaveBeenCalled();
  arrive("m2");
  expect(performScroll).toHaveBeenCalledWith("smooth");
});
