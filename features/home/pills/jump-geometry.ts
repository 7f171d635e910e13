import type { InboxSignal } from "../types.ts";

/** Of one cell, within the list's content. */
export interface RowLayout {
  y: number;
  height: number;
}

/** Indexes of items. In an empty range `last` is `first` − 1. */
export interface VisibleRange {
  first: number;
  last: number;
}

export type JumpDirection = "above" | "below";

export interface JumpPill {
  kind: "unread" | "attention";
  count: number;
  /** Of the item that the pill leads to. */
  index: number;
}

export const PILL_GAP = 8;
export const UNREAD_JUMP_PILL_HEIGHT = 38;
const GUESSED_ROW_HEIGHT = 72;

/** The items of which at least half lies in the band. Nothing while no item is measured. */
export function visibleRange(
  layouts: readonly (RowLayout | undefined)[],
  { top, bottom }: { top: number; bottom: number },
): VisibleRange | undefined {
  let range: VisibleRange | undefined;
  let firstBelowTop: number | undefined;
  let isAnyMeasured = false;
  for (const [index, layout] of layouts.entries()) {
    if (!layout) continue;
    const { y, height } = layout;
    isAnyMeasured = true;
    if (y >= top) firstBelowTop ??= index;
    if (y >= bottom) break;
    const inside = Math.min(y + height, bottom) - Math.max(y, top);
    if (inside >= height / 2) range = { first: range?.first ?? index, last: index };
  }
  if (range || !isAnyMeasured) return range;
  const first = firstBelowTop ?? layouts.length;
  return { first, last: first - 1 };
}

export function offscreenUnreads(
  signals: readonly InboxSignal[],
  { first, last }: VisibleRange,
): Record<JumpDirection, JumpPill | undefined> {
  const items = signals.map((signal, index) => ({ ...signal, index }));
  return {
    above: pillFor(items.slice(0, first).toReversed()),
    below: pillFor(items.slice(last + 1)),
  };
}

/** A bot that waits for the user beats an unread chat that is nearer. */
function pillFor(nearestFirst: readonly (InboxSignal & { index: number })[]): JumpPill | undefined {
  for (const kind of ["attention", "unread"] as const) {
    const nearest = nearestFirst.find((item) => item[kind] > 0);
    if (!nearest) continue;
    const count = nearestFirst.reduce((sum, item) => sum + item[kind], 0);
    return { kind, count, index: nearest.index };
  }
  return undefined;
}

interface JumpView {
  viewportHeight: number;
  contentHeight: number;
  topInset: number;
  bottomInset: number;
  /** Kept free beside the target, for the pill that leads back. */
  pillSpace: number;
  isLast: boolean;
}

/** The target comes to rest at the far edge, so that the chats after it come into view too. */
export function jumpOffset(direction: JumpDirection, { y, height }: RowLayout, view: JumpView) {
  const { viewportHeight, contentHeight, topInset, bottomInset, pillSpace, isLast } = view;
  const atBottom = y + height - viewportHeight + bottomInset;
  const goingDown = isLast ? atBottom : y - topInset - pillSpace;
  const offset = direction === "above" ? atBottom + pillSpace : goingDown;
  const end = contentHeight - viewportHeight + bottomInset;
  return Math.max(0 - topInset, Math.min(offset, end));
}

export function estimateRowLayout(measured: readonly RowLayout[], index: number): RowLayout {
  const total = measured.reduce((sum, { height }) => sum + height, 0);
  const height = measured.length === 0 ? GUESSED_ROW_HEIGHT : total / measured.length;
  return { y: height * index, height };
}
