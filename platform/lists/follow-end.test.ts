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
function openList(isContentFirst = false) {
  const moves: number[] = [];
  let layout = view;
  let top = 0;
  let height = 0;
  const following = createEndFollowing({
    onScrollBeginDrag: hear("begin"),
    onMomentumScrollEnd: hear("end"),
    onReachChange: hear("reach"),
  });
  const { events, expect: expectMove } = tellAllGestures(following.events);
  const page: Required<ListEvents> = { ...following.events, ...events };

  function moveTo(y: number) {
    top = Math.min(Math.max(0, y), height - layout.height);
    const contentSize = { width: view.width, height };
    page.onScroll({
      nativeEvent: { contentOffset: { x: 0, y: top }, contentSize, layoutMeasurement: layout },
    });
  }
  following.page.current = {
    scrollTo({ y }) {
      moves.push(y);
      expectMove(y);
      moveTo(y);
    },
    rowTop: () => undefined,
  };
  function grow(by: number) {
    height += by;
    page.onContentSizeChange(view.width, height);
  }
  function resize(to: number) {
    layout = { ...view, height: to };
    page.onLayout({ nativeEvent: { layout } });
  }
  if (isContentFirst) grow(2000);
  resize(view.height);
  if (!isContentFirst) grow(2000);
  return {
    ...following,
    moves,
    grow,
    resize,
    /** Android first moves the page, so that what is being read stays where it is. */
    growAbove(by: number) {
      height += by;
      moveTo(top + by);
      grow(0);
    },
    /** As a screen reader does, without a gesture. */
    read: (by: number) => moveTo(top + by),
    distance: () => height - layout.height - top,
  };
}

beforeEach(() => {
  vi.useFakeTimers();
  heard = [];
  list = openList();
});

test.each([true, false])("a page opens at its end (content first: %s)", (isContentFirst) => {
  expect([openList(isContentFirst).moves, heard]).toEqual([[1500], []]);
});

test("a growing reply is followed until the reader goes up, and again at the end", () => {
  list.grow(100);
  expect(list.distance()).toBe(0);
  list.read(-0.5); // sizes are rounded
  list.grow(100);
  expect(list.distance()).toBe(0);
  list.read(-30);
  list.grow(100);
  expect(list.distance()).toBe(130);
  list.read(100);
  list.grow(100);
  expect(list.distance()).toBe(0);
  list.read(-300);
  list.scrollToOffset({ offset: 0 });
  list.grow(100);
  expect(list.distance()).toBe(0);
});

test("the end stays in view when the keyboard comes, but nobody is taken there", () => {
  list.resize(300);
  expect(list.distance()).toBe(0);
  list.read(-60);
  list.growAbove(100);
  list.resize(200);
  list.grow(100);
  expect(list.distance()).toBe(260);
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
  list.grow(20);
  list.grow(400);
  list.grow(100);
  expect(heard).toEqual(["reach 450"]);
  list.read(550);
  list.read(-30);
  vi.runAllTimers();
  heard = [];
  list.grow(100);
  expect(heard).toEqual(["reach 130"]);
});

test("a card that opens at the end stays in view", () => {
  list.hold();
  list.grow(400);
  expect(list.distance()).toBe(400);
  list.grow(100);
  expect(list.distance()).toBe(500);
  list.scrollToOffset({ offset: 0 });
  list.hold();
  list.grow(40);
  list.grow(100);
  expect(list.distance()).toBe(0);
});
