import { expect, test, vi } from "vitest";
// oxlint-disable-next-line no-restricted-imports -- the phone's form
import { type Control, hasScrolled, noteScroll } from "./press-senses.ts";

test("a finger's scroll goes on while the list itself moves, and not for what arrives in it", () => {
  let now = 0;
  vi.spyOn(performance, "now").mockImplementation(() => now);
  const view = { isConnected: true, textContent: "", getBoundingClientRect: () => new DOMRect() };
  const list = { ...view, tagName: "RN:ScrollView", parentElement: null, scrollTop: 0 };
  const control: Control = { ...view, tagName: "RN:View", parentElement: list, scrollTop: 0 };
  /** Whether the control has been scrolled at the end of each step. */
  const follow = (tops: number[]) =>
    tops.map((top) => {
      const since = now;
      now += 100;
      list.scrollTop = top;
      return hasScrolled(control, since);
    });
  expect(follow([10, 20])).toEqual([false, false]);
  noteScroll();
  expect(follow([30, 30, 30, 60, 60])).toEqual([true, false, false, true, false]);
  now += 1000;
  expect(follow([90])).toEqual([false]);
});
