import type { MessageBlock } from "#contract/messages/blocks.ts";
import { knownKind } from "#shared/thread/known-kinds.ts";

export interface DoubleTapPoint {
  /** On the page. */
  x: number;
  y: number;
  /** In milliseconds, by any clock. */
  time: number;
}

/** Only what is there to be read and looked at: a card has taps of its own. */
export function canDoubleTapReact(
  canReact: boolean,
  blocks: readonly MessageBlock[],
  waitingForUser: boolean,
): boolean {
  return (
    canReact &&
    !waitingForUser &&
    blocks.length > 0 &&
    blocks.every((block) => knownKind(block)?.purpose === "content")
  );
}

/** How far a finger may move within a tap, and between the two. */
const TAP_DISTANCE = 10;
const PAIR_DISTANCE = 40;
const TAP_MS = 250;
const PAUSE_MS = 300;

const distance = (one: DoubleTapPoint, other: DoubleTapPoint) =>
  Math.hypot(one.x - other.x, one.y - other.y);

export function createDoubleTapDetector() {
  let down: DoubleTapPoint | undefined;
  let lastTap: DoubleTapPoint | undefined;

  function cancel() {
    down = undefined;
    lastTap = undefined;
  }

  return {
    cancel,
    start(point: DoubleTapPoint) {
      down = point;
    },
    /** True when the touch has become something else than a tap. */
    move(point: DoubleTapPoint): boolean {
      if (!down || distance(down, point) <= TAP_DISTANCE) return false;
      cancel();
      return true;
    },
    /** True when this was the second tap of a pair. */
    end(point: DoubleTapPoint): boolean {
      const from = down;
      const before = lastTap;
      cancel();
      if (!from || point.time - from.time > TAP_MS || distance(from, point) > TAP_DISTANCE) {
        return false;
      }
      const isSecond =
        before !== undefined &&
        from.time - before.time <= PAUSE_MS &&
        distance(before, point) <= PAIR_DISTANCE;
      if (!isSecond) lastTap = point;
      return isSecond;
    },
  };
}
