import { createStore } from "#shared/state/store.ts";
import {
  estimateRowLayout,
  type JumpDirection,
  jumpOffset,
  PILL_GAP,
  type RowLayout,
  UNREAD_JUMP_PILL_HEIGHT,
  visibleRange,
  type VisibleRange,
} from "./jump-geometry.ts";

const REAIM_PAUSE_MS = 600;
const REAIM_LIMIT_MS = 2000;

export interface TrackedList {
  keys: readonly string[];
  topInset: number;
  bottomInset: number;
  scrollTo: (offset: number, animated: boolean) => void;
}

/** A jump to a row that the list had not rendered when its pill was pressed. */
interface PendingJump {
  key: string;
  direction: JumpDirection;
  landedAt?: number;
  until?: number;
}

export type JumpTracker = ReturnType<typeof createJumpTracker>;

/** Follows the list without rendering anything: only a change of the visible range is published. */
export function createJumpTracker(list: TrackedList) {
  const range = createStore<VisibleRange | undefined>(undefined);
  const layouts = new Map<string, RowLayout>();
  const view = { offset: -list.topInset, viewportHeight: 0, contentHeight: 0 };
  let pending: PendingJump | undefined;
  /** The row of something that was opened elsewhere, until it is listed and the list can be seen. */
  let sought: string | undefined;

  function recompute() {
    const { offset, viewportHeight } = view;
    const { keys, topInset, bottomInset } = list;
    if (viewportHeight === 0) return;
    const band = { top: offset + topInset, bottom: offset + viewportHeight - bottomInset };
    const isPulledDown = offset < -topInset - 1;
    const inOrder = keys.map((key) => layouts.get(key));
    const next = isPulledDown ? undefined : visibleRange(inOrder, band);
    const shown = range.read();
    if (next?.first !== shown?.first || next?.last !== shown?.last) range.set(next);
    if (next && sought !== undefined) reveal(next, keys.indexOf(sought));
  }

  function reveal({ first, last }: VisibleRange, index: number) {
    if (index === -1) return;
    sought = undefined;
    if (index < first) jumpTo("above", index, false);
    else if (index > last) jumpTo("below", index, false);
  }

  function jumpTo(direction: JumpDirection, index: number, animated = true) {
    const key = list.keys[index];
    if (key === undefined) return;
    const next = { key, direction };
    pending = canReach(next) ? undefined : next;
    scrollToRow(next, animated);
  }

  function offsetOf({ key, direction }: PendingJump): number {
    const { keys, topInset, bottomInset } = list;
    const index = keys.indexOf(key);
    const estimate = estimateRowLayout([...layouts.values()], index);
    const target = layouts.get(key) ?? estimate;
    const following = keys.length - 1 - index;
    const estimatedEnd = target.y + target.height + following * estimate.height;
    return jumpOffset(direction, target, {
      viewportHeight: view.viewportHeight,
      contentHeight: Math.max(view.contentHeight, estimatedEnd),
      topInset,
      bottomInset,
      pillSpace: UNREAD_JUMP_PILL_HEIGHT + 2 * PILL_GAP,
      isLast: following === 0,
    });
  }

  const scrollToRow = (jump: PendingJump, animated = true) =>
    list.scrollTo(offsetOf(jump), animated);

  /**
   * The list ends at its last rendered row, so a jump gets only that far and has to go on from there
   * as the list grows: until its row is there, and also the rows that are to fill the view below it.
   */
  function canReach(jump: PendingJump) {
    const isWhole = list.keys.every((key) => layouts.has(key));
    const end = view.contentHeight - view.viewportHeight + list.bottomInset;
    return layouts.has(jump.key) && (isWhole || offsetOf(jump) <= end);
  }

  function finishJump() {
    if (!pending) return;
    if (!canReach(pending)) {
      scrollToRow(pending, false);
      return;
    }
    const now = Date.now();
    pending.landedAt ??= now;
    if (now > (pending.until ?? now)) {
      pending = undefined;
      return;
    }
    pending.until = Math.min(now + REAIM_PAUSE_MS, pending.landedAt + REAIM_LIMIT_MS);
    scrollToRow(pending);
  }

  return {
    range,
    /** Call it after each render of the list. */
    update(next: TrackedList) {
      const indexes = new Map(next.keys.map((key, index) => [key, index]));
      for (const [index, key] of list.keys.entries()) {
        if (indexes.get(key) !== index) layouts.delete(key);
      }
      if (pending && !indexes.has(pending.key)) pending = undefined;
      list = next;
      recompute();
    },
    onCells(cells: readonly (readonly [key: string, layout: RowLayout])[]) {
      for (const [key, layout] of cells) layouts.set(key, layout);
      if (cells.some(([key]) => key === pending?.key)) finishJump();
      recompute();
    },
    onView(change: Partial<typeof view>) {
      Object.assign(view, change);
      recompute();
    },
    onContentHeight(height: number) {
      view.contentHeight = height;
      finishJump();
      recompute();
    },
    /** The user has taken over. */
    stopJump() {
      pending = undefined;
      sought = undefined;
    },
    jump: jumpTo,
    /** Brings this row into view at once, or as soon as there is one. */
    seek(key: string) {
      sought = key;
      recompute();
    },
  };
}
