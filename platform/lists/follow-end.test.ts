import { beforeEach, expect, test, vi } from "vitest";
import { createEndFollowing } from "./follow-end.ts";
import { tellAllGestures } from "./gestureless-scroll.ts";
import type { ListEvents, ListScrollEvent } from "./live-list.tsx";

const view = { width: 300, height: 500 };
let heard: string[] = [];
let list: ReturnType<typeof openList>;

const hear = (name: string) => (event: ListScrollEvent) =>
  void heard.push(`${name} ${event.nativeEvent.contentOffset.y}`);

/** A page as Android scrolls it, with the two that stand between it and the thread. */
function openList() {
  let top = 0;
  let height = 0;
  const following = createEndFollowing({
    onScrollBeginDrag: hear("begin"),
    onMomentumScrollEnd: hear("end"),
  });
  const { events, expect: expectMove } = tellAllGestures(following.events);
  const page: Required<ListEvents> = { ...following.events, ...events };

  function moveTo(y: number) {
    top = Math.min(Math.max(0, y), height - view.height);
    const contentSize = { width: view.width, height };
    page.onScroll({
      nativeEvent: { contentOffset: { x: 0, y: top }, contentSize, layoutMeasurement: view },
    });
  }
  following.page.current = {
    scrollTo({ y }) {
      expectMove(y);
      moveTo(y);
    },
    rowTop: () => undefined,
  };
  function grow(by: number) {
    height += by;
    page.onContentSizeChange(view.width, height);
  }
  page.onLayout({ nativeEvent: { layout: view } });
  grow(2000);
  return {
    ...following,
    grow,
    /** As a screen reader does, without a gesture. */
    read: (by: number) => moveTo(top + by),
    distance: () => height - view.height - top,
  };
}

beforeEach(() => {
  vi.useFakeTimers();
  heard = [];
  list = openList();
});

test("a growing reply is followed until the reader goes up, and again at the end", () => {
  list.grow(100);
  expect(list.distance()).toBe(0);
  list.read(-30);
  list.grow(100);
  expect(list.distance()).toBe(130);
  list.read(100);
  list.grow(100);
  expect(list.distance()).toBe(0);
});

test("a screen reader's movement is told of as a gesture, a command isn't", () => {
  expect(heard).toEqual([]);
  list.read(-300);
  list.read(-300);
  expect(heard).toEqual(["begin 300"]);
  vi.runAllTimers();
  expect(heard).toEqual(["begin 300", "end 600"]);
  list.scrollToOffset({ offset: 0 });
  vi.runAllTimers();
  expect([heard.length, list.distance()]).toEqual([2, 0]);
});

test("text that grows below the reader takes the end out of reach, and the thread hears of it", () => {
  list.read(-30);
  vi.runAllTimers();
  heard = [];
  list.grow(400);
  expect(heard).toEqual(["begin 430", "end 430"]);
});

test("a card that opens at the end stays in view", () => {
  list.hold();
  list.grow(400);
  expect(list.distance()).toBe(400);
  list.grow(100);
  expect(list.distance()).toBe(500);
});
