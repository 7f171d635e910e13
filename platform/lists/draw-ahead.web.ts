import { startTransition } from "react";
import { flushSync } from "react-dom";
import { atFirst } from "./drawn-rows.web.ts";
import {
  afterMoving,
  ahead,
  distanceOf,
  type FarRows,
  type PlacedRow,
  rowsToBringBack,
  rowsToPutAway,
  type Stretch,
} from "./far-rows.ts";
import { leaveTop } from "./hold-place.web.ts";

/** The list as it stands in the page. */
export interface DrawnList {
  stretches: readonly Stretch<unknown>[];
  /** Draws the next of the rows that have never been drawn. Absent when nothing would change. */
  drawOlder: (() => void) | undefined;
  changeFar: (change: (far: FarRows) => FarRows) => void;
}

/** How much of a frame, in milliseconds, may go into rows that are about to be seen. */
const drawingTime = 6;

/**
 * Keeps the rows around the view in the page, and those alone: however far somebody has read, a frame
 * costs the same. One row after the other, frame by frame: many at once would be felt.
 */
export function createDrawAhead(box: HTMLElement, content: HTMLElement, list: () => DrawnList) {
  let frame: number | undefined;
  let isPainted = false;

  /** True when it drew at once, because the reader is about to get there. */
  function drawNext(): boolean {
    const view = box.clientHeight;
    const { stretches, drawOlder, changeFar } = list();
    const rows = placeRows(stretches, box, content);
    const move = (moved: PlacedRow[]) => changeFar((far) => afterMoving(far, moved, stretches));

    // Not when there is time for it: while a reply comes or the reader hurries on, there never is.
    const away = rowsToPutAway(dispensable(rows, stretches, content), view);
    if (away.length > 0) flushSync(() => move(away));

    const back = rowsToBringBack(rows, view);
    if (back[0]) return draw(() => move(back), distanceOf(back[0], view));
    if (drawOlder && box.scrollTop < ahead * view) return draw(drawOlder, box.scrollTop / view);
    return false;
  }

  function look() {
    frame ??= requestAnimationFrame((start) => {
      frame = undefined;
      if (box.clientHeight === 0) return; // another screen covers it
      leaveTop(box);
      // The first rows fill the view as a rule. Those beyond it would only hold up its first paint.
      if (!isPainted && box.scrollTop > 0) {
        isPainted = true;
        setTimeout(look); // a press may be waiting as well
        return;
      }
      while (drawNext() && performance.now() - start < drawingTime);
    });
  }

  return {
    /** Call it whenever the view or the rows have changed. */
    look,
    stop() {
      if (frame !== undefined) cancelAnimationFrame(frame);
    },
  };
}

function draw(change: () => void, screenfulsAway: number): boolean {
  const isUrgent = screenfulsAway < 1;
  (isUrgent ? flushSync : startTransition)(change);
  return isUrgent;
}

/** The first child of the content is no stretch. */
const elementOf = (content: HTMLElement, index: number) => content.children[index + 1];

/** Those in the page, and those of an empty space that the view comes near. */
function placeRows(
  stretches: readonly Stretch<unknown>[],
  box: HTMLElement,
  content: HTMLElement,
): PlacedRow[] {
  const edge = box.getBoundingClientRect().top;
  const view = box.clientHeight;
  return stretches.flatMap((stretch, index) => {
    const place = elementOf(content, index)?.getBoundingClientRect();
    if (!place) return [];
    let bottom = place.top - edge;
    const isAway = "away" in stretch;
    if (isAway && distanceOf({ top: bottom, height: place.height }, view) >= ahead) return [];
    const rows = isAway ? stretch.away : [{ key: stretch.key, height: place.height }];
    return rows.map(({ key, height }) => {
      bottom += height;
      return { key, top: bottom - height, height, isAway };
    });
  });
}

/**
 * Not the newest rows, where replies grow and answers are half written, and not what has the focus or
 * may be part of a selection.
 */
function dispensable(
  rows: readonly PlacedRow[],
  stretches: readonly Stretch<unknown>[],
  content: HTMLElement,
): PlacedRow[] {
  const selection = getSelection();
  if (selection?.isCollapsed === false && content.contains(selection.anchorNode)) return [];
  const focused = stretches.find((_, index) =>
    elementOf(content, index)?.contains(document.activeElement),
  );
  return rows.slice(0, -atFirst).filter(({ key }) => key !== focused?.key);
}
