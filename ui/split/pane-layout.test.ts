/*
 * Checks how wide the inbox pane gets, which hinges divide the window, and which screens close
 * when another space is picked. The functions tested take plain numbers, regions and paths, so
 * nothing is rendered.
 */
import { expect, test } from "vitest";
import { tabletopLayout } from "./fold-regions.ts";
import { closesSplitPane, inboxPaneWidth, splitPaneLayout, splitsWindow } from "./pane-layout.ts";

// With nothing chosen, a third of the window counts, held between 300 and 380. The content keeps
// 360 first: a chosen 500 at 700 shrinks to 340.
test.each([
  // window, chosen, pane
  [599, null, 240],
  [600, null, 240],
  [800, null, 300],
  [1000, null, 333],
  [1200, null, 380],
  [700, 500, 340],
  [1000, 100, 240],
  [1000, 300.5, 301],
])("a window %i wide with the chosen width %s has a pane of %i", (window, chosen, pane) => {
  expect(inboxPaneWidth(window, chosen)).toBe(pane);
  expect(splitsWindow(window)).toBe(window >= 600);
});

const hinge = { x: 300, y: 0, width: 20, height: 800 };

// Too far right means too little content: 1000 - 630 - 20 leaves 350, under the 360 needed.
test.each([
  ["stands between pane and content", hinge, { inboxWidth: 300, gap: 20, folded: true }],
  ["is ignored too far left", { ...hinge, x: 200 }, { inboxWidth: 333, gap: 0, folded: false }],
  ["is ignored too far right", { ...hinge, x: 630 }, { inboxWidth: 333, gap: 0, folded: false }],
  ["is ignored off the window", { ...hinge, y: 900 }, { inboxWidth: 333, gap: 0, folded: false }],
  ["is ignored lying flat", { ...hinge, height: 10 }, { inboxWidth: 333, gap: 0, folded: false }],
])("a hinge %s", (_, region, layout) => {
  expect(splitPaneLayout(1000, 800, null, [region])).toEqual(layout);
});

test("a screen bent like a laptop divides at a hinge with room on both sides", () => {
  const flat = { x: 0, y: 390, width: 800, height: 20 };
  expect(tabletopLayout(800, 800, [flat])).toEqual({ top: 390, gap: 20 });
  expect(tabletopLayout(800, 800, [{ ...flat, y: 100 }, hinge])).toBeNull();
});

// Home stays open though null differs from "a", because its path is ruled out before the spaces
// are compared.
test.each([
  ["/thread", "a", "a", false],
  ["/thread", "a", "b", true],
  ["/routines", null, "a", true],
  ["/", null, "a", false],
])("on %s of space %s, picking space %s closes the screen: %s", (path, open, picked, closes) => {
  expect(closesSplitPane(path, open, picked)).toBe(closes);
});
