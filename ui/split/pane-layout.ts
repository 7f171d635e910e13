import { WIDE_WINDOW } from "../theme/wide-window.ts";
import { crossesWindow, type FoldRegion } from "./fold-regions.ts";

const MIN_PANE_WIDTH = 240;
const MIN_CONTENT_WIDTH = 360;

export interface PaneLayout {
  inboxWidth: number;
  /** The hinge between pane and content. */
  gap: number;
  /** The pane fills the display's left half, up to the hinge. */
  folded: boolean;
}

export const splitsWindow = (windowWidth: number): boolean => windowWidth >= WIDE_WINDOW;

export function inboxPaneWidth(windowWidth: number, chosenWidth: number | null = null): number {
  const preferred = chosenWidth ?? Math.min(380, Math.max(300, windowWidth / 3));
  const widest = Math.max(MIN_PANE_WIDTH, windowWidth - MIN_CONTENT_WIDTH);
  return Math.round(Math.min(widest, Math.max(MIN_PANE_WIDTH, preferred)));
}

export function splitPaneLayout(
  windowWidth: number,
  windowHeight: number,
  chosenWidth: number | null,
  regions: readonly FoldRegion[],
): PaneLayout {
  const hinge = regions.find(
    (region) =>
      crossesWindow(region, windowWidth, windowHeight) &&
      region.height > region.width &&
      region.x >= MIN_PANE_WIDTH &&
      windowWidth - region.x - region.width >= MIN_CONTENT_WIDTH,
  );
  if (hinge && splitsWindow(windowWidth)) {
    return { inboxWidth: hinge.x, gap: hinge.width, folded: true };
  }
  return { inboxWidth: inboxPaneWidth(windowWidth, chosenWidth), gap: 0, folded: false };
}

const overWindow = new Set(["/image", "/computer"]);
const withoutPane = new Set(["/sign-in", "/server", ...overWindow]);

export const hasInboxPane = (path: string): boolean => !withoutPane.has(path);

/** The screen fills the window for a while, and the inbox is to be found as it was. */
export const hidesInboxPane = (path: string): boolean => overWindow.has(path);

/** A screen of another space doesn't stay beside the inbox. */
export const closesSplitPane = (
  path: string,
  spaceAtOpen: string | null | undefined,
  pickedSpace: string,
): boolean => path !== "/" && pickedSpace !== spaceAtOpen;
