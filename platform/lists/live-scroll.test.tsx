import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { ListScrollEvent } from "./live-list.tsx";
import { attachScrolling } from "./live-scroll.web.ts";

const view = 500;
let resized = () => {};

const define = (element: HTMLElement, field: string, get: () => number) =>
  Object.defineProperty(element, field, { get, configurable: true });

/** A page without a browser's layout: rows of 100 pixels in a view of 500. */
function open(rowCount: number) {
  const box = document.createElement("div");
  const content = document.createElement("div");
  const rows = Array.from({ length: rowCount }, () => 100);
  let top = 0;
  const height = () => rows.reduce((sum, row) => sum + row, 0);
  let width = 300;
  let isCovered = false;
  define(box, "clientWidth", () => width);
  define(box, "clientHeight", () => (isCovered ? 0 : view));
  define(box, "scrollHeight", () => (isCovered ? 0 : height()));
  define(content, "offsetHeight", height);
  Object.defineProperty(box, "scrollTop", {
    get: () => top,
    set(next: number) {
      const clamped = Math.min(Math.max(0, next), Math.max(0, height() - view));
      if (clamped === top) return;
      top = clamped;
      box.dispatchEvent(new Event("scroll"));
    },
  });
  box.scrollTo = (target) => {
    if (typeof target === "object") box.scrollTop = target.top ?? 0;
  };
  box.scrollBy = (by) => {
    if (typeof by === "object") box.scrollTop += by.top ?? 0;
  };
  const place = (at: number) => rows.slice(0, at).reduce((sum, row) => sum + row, 0) - top;
  const addRow = () => {
    const row = document.createElement("div");
    row.getBoundingClientRect = () => {
      const at = Array.from(content.children).indexOf(row) - 1;
      return new DOMRect(0, place(at), 300, rows[at]);
    };
    return row;
  };
  content.append(document.createElement("div"), ...rows.map(addRow));
  box.append(content);
  document.body.append(box);

  const told: string[] = [];
  const tell = (name: string) => () => void told.push(name);
  const tellPlace =
    (name: string) =>
    ({ nativeEvent }: ListScrollEvent) =>
      void told.push(`${name} at ${nativeEvent.contentOffset.y}`);
  const list = attachScrolling(
    { box, content, shield: document.createElement("div") },
    {
      events: () => ({
        onScrollBeginDrag: tell("starts"),
        onScrollEndDrag: tell("ends"),
        onMomentumScrollEnd: tellPlace("rests"),
        onReachChange: tellPlace("is"),
      }),
      onViewChange() {},
    },
  );
  resized();
  const rest = () => box.dispatchEvent(new Event("scrollend"));
  return {
    box,
    told,
    list,
    rest,
    /** What the reader sees at the top of the view. */
    firstInView: () => rows.findIndex((_, at) => place(at + 1) > 0),
    wheelTo(distance: number) {
      const deltaY = height() - view - distance - top;
      box.dispatchEvent(new WheelEvent("wheel", { deltaY }));
      box.scrollTop += deltaY;
      rest();
    },
    /** Another screen above the list leaves it no size. */
    cover: (by: boolean) => void (isCovered = by),
    grow(by: number, at = rows.length - 1) {
      rows[at] = (rows[at] ?? 0) + by;
      resized();
    },
    /** The browser tells of both with the next frame. */
    moveAndGrow(movement: number, by: number) {
      rows.push((rows.pop() ?? 0) + by);
      box.scrollTop += movement;
      resized();
    },
    /** The browser tells of the movement only with the next frame. */
    searchAndGrow(movement: number, by: number) {
      top += movement;
      rows.push((rows.pop() ?? 0) + by);
      resized();
      box.dispatchEvent(new Event("scroll"));
    },
    /** Longer lines make the rows above lower, before the list hears of it. */
    widen(movement: number) {
      width += 400;
      top -= movement;
      box.dispatchEvent(new Event("scroll"));
      resized();
    },
    replaceOldest() {
      const finish = list.beforeOldestChanges();
      rows.push(rows.shift() ?? 0);
      content.children[1]?.remove();
      content.append(addRow());
      finish();
    },
    prepend(count: number) {
      rows.unshift(...Array.from({ length: count }, () => 100));
      content.firstElementChild?.after(...Array.from({ length: count }, addRow));
      resized();
    },
    distance: () => height() - view - top,
  };
}

beforeEach(() => {
  class Sizes {
    constructor(callback: ResizeObserverCallback) {
      resized = () => callback([], this);
    }
    observe() {}
    unobserve() {}
    disconnect() {}
  }
  vi.stubGlobal("ResizeObserver", Sizes);
  vi.stubGlobal("onscrollend", null);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  document.body.replaceChildren();
});

test("the list stays at its newest end while text grows, which nobody scrolled", () => {
  const { grow, rest, distance, told } = open(20);
  for (let piece = 0; piece < 50; piece += 1) {
    grow(20);
    rest();
  }
  expect([distance(), told]).toEqual([0, []]);
});

test("only a movement as wide as a search ends the following while the list grows", () => {
  const shrunk = open(20);
  shrunk.moveAndGrow(-40, 60); // to its new end, below which a row came at once
  shrunk.rest();
  expect([shrunk.distance(), shrunk.told]).toEqual([0, []]);

  const searched = open(20);
  searched.moveAndGrow(-300, 60);
  expect(searched.distance()).toBe(360);
});

test("what a search has found stays in view when the list grows in the same frame", () => {
  const { searchAndGrow, rest, grow, distance } = open(20);
  searchAndGrow(-300, 60);
  rest();
  grow(60);
  expect(distance()).toBe(420);
});

test("a list is still followed in a window that turns", () => {
  const { widen, distance } = open(20);
  widen(300);
  expect(distance()).toBe(0);
});

test("a new row is followed when the oldest one, as high as it, goes at once", () => {
  const { replaceOldest, grow, distance } = open(20);
  replaceOldest();
  expect(distance()).toBe(0);
  grow(60);
  expect(distance()).toBe(0);
});

test("a reader who has left the end is told of once, and stays where they are", () => {
  const { wheelTo, grow, box, told, distance } = open(20);
  wheelTo(300);
  const { scrollTop } = box;
  grow(400);
  expect(told).toEqual(["starts", "ends", "rests at 300"]);
  expect([box.scrollTop, distance()]).toEqual([scrollTop, 700]);
  wheelTo(60);
  grow(100);
  expect(distance()).toBe(0);
});

test("a gesture isn't stopped by text that grows before its first movement", () => {
  vi.useFakeTimers();
  const { box, grow, distance } = open(20);
  box.dispatchEvent(new WheelEvent("wheel", { deltaY: -30 }));
  grow(20);
  box.scrollTop -= 30;
  grow(20);
  expect(distance()).toBe(70);

  const still = open(20);
  still.box.dispatchEvent(new KeyboardEvent("keydown", { key: "PageUp" }));
  still.grow(20);
  vi.runAllTimers();
  expect(still.distance()).toBe(0); // nothing came of it
});

test("rows that are drawn above the view don't end the wait for a gesture", () => {
  const { box, prepend, grow, distance } = open(20);
  box.dispatchEvent(new KeyboardEvent("keydown", { key: "PageUp" }));
  prepend(3);
  box.scrollTop += 300; // the browser holds the view in its place
  prepend(3);
  box.scrollTop += 300 - 20; // and again, while the key's movement begins
  grow(30);
  expect(distance()).toBe(50);
});

test("a gesture that leaves a growing reply and returns to it is heard to its end", () => {
  const { box, grow, rest, told } = open(20);
  box.dispatchEvent(new WheelEvent("wheel", { deltaY: -300 }));
  box.scrollTop -= 300;
  grow(20);
  box.scrollTop += 320;
  rest();
  expect(told).toEqual(["starts", "ends", "rests at 0"]);
});

test("who opens another screen before the list has come to rest finds their place again", () => {
  const { box, cover, grow, rest, told } = open(20);
  box.dispatchEvent(new WheelEvent("wheel", { deltaY: -900 }));
  box.scrollTop -= 900;
  box.scrollTop += 50;
  const { scrollTop } = box;
  cover(true);
  rest();
  cover(false);
  grow(20);
  expect([box.scrollTop, told.at(-1)]).toEqual([scrollTop, "is at 870"]);
});

test("a command brings the reader to the end, though text grows on the way", () => {
  const { wheelTo, grow, list, rest, distance } = open(20);
  wheelTo(900);
  list.scrollToOffset({ offset: 0, animated: true });
  grow(250);
  rest();
  expect(distance()).toBe(0);
  grow(250);
  expect(distance()).toBe(0);
});

test("a card that opens at the end stays under the finger", () => {
  const { list, grow, box, told } = open(20);
  const { scrollTop } = box;
  list.hold();
  grow(400);
  grow(400);
  expect([box.scrollTop, told]).toEqual([scrollTop, ["is at 400"]]);
});

test("where the browser doesn't hold what is being read in its place, the list does", () => {
  vi.stubGlobal("CSS", { supports: () => false });
  const { wheelTo, prepend, grow, firstInView, box } = open(20);
  wheelTo(750);
  expect([firstInView(), box.scrollTop]).toEqual([7, 750]);
  prepend(30);
  expect([firstInView(), box.scrollTop]).toEqual([37, 3750]);
  grow(120, 3);
  expect([firstInView(), box.scrollTop]).toEqual([37, 3870]);
  grow(500); // below
  expect(box.scrollTop).toBe(3870);
});

test("there, the text that takes the place of an empty space is held from then on", () => {
  vi.stubGlobal("CSS", { supports: () => false });
  const { wheelTo, grow, box } = open(20);
  grow(1900, 10);
  wheelTo(1900);
  grow(-1600, 10); // the space ends above the view now
  expect(box.scrollTop).toBe(1500);
  grow(44, 10);
  expect(box.scrollTop).toBe(1544);
});

test.each([
  ["a finger", 400, new Event("touchmove"), false],
  ["a key", 400, new KeyboardEvent("keydown", { key: "PageUp" }), false],
  ["a wheel", 400, new WheelEvent("wheel", { deltaY: -300 }), true],
  ["a wheel", 600, new WheelEvent("wheel", { deltaY: -300 }), false],
])("there, older rows wait while %s moves the list, at %i", (_, top, touch, mayAddAbove) => {
  vi.stubGlobal("CSS", { supports: () => false });
  const { box, list, rest } = open(20);
  box.dispatchEvent(touch);
  box.scrollTop = top;
  expect(list.mayAddAbove()).toBe(mayAddAbove);
  rest();
  expect(list.mayAddAbove()).toBe(true);
});

test.each([
  ["a click lets the list follow again, however much has come meanwhile", () => {}, 0],
  ["who scrolls up right after it stays there", ({ box }) => (box.scrollTop -= 50), 450],
  ["a card that is opened by a click stays under the mouse", ({ list }) => list.hold(), 400],
] satisfies [string, (opened: ReturnType<typeof open>) => void, number][])(
  "%s",
  (_, act, expected) => {
    vi.useFakeTimers();
    const opened = open(20);
    const mouse = { pointerType: "mouse", bubbles: true };
    opened.box.dispatchEvent(new PointerEvent("pointerdown", { ...mouse, buttons: 1 }));
    opened.grow(400);
    expect(opened.distance()).toBe(400);
    window.dispatchEvent(new PointerEvent("pointerup", mouse));
    act(opened);
    vi.runAllTimers();
    expect(opened.distance()).toBe(expected);
  },
);

test("who clicks just as they are back at a growing reply goes on following it", () => {
  vi.useFakeTimers();
  const { box, wheelTo, grow, rest, distance } = open(20);
  const mouse = { pointerType: "mouse", bubbles: true };
  wheelTo(300);
  box.dispatchEvent(new WheelEvent("wheel", { deltaY: 300 }));
  box.scrollTop += 300;
  box.dispatchEvent(new PointerEvent("pointerdown", { ...mouse, buttons: 1 }));
  grow(400);
  rest(); // of the wheel's movement
  window.dispatchEvent(new PointerEvent("pointerup", mouse));
  vi.runAllTimers();
  expect(distance()).toBe(0);
});
