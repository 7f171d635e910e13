import type { ListEvents, ListScrollEvent } from "./live-list.tsx";

/** Once the page has stood still for so long, in milliseconds, the movement is over. */
const restsAfter = 200;

/**
 * Android tells of a gesture only when a finger scrolls. Here a movement by a screen reader, a key or
 * a mouse wheel begins and ends with the same events.
 */
export function tellAllGestures(latest: ListEvents) {
  let top = 0;
  let heights = "";
  /** Where a command has led. */
  let target: number | undefined;
  let isTouched = false;
  let ending: (() => void) | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  /** Rows that come, go or grow move the page, too. */
  function isByReader({ nativeEvent }: ListScrollEvent): boolean {
    const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
    const farthest = Math.max(0, contentSize.height - layoutMeasurement.height);
    const isCommand =
      target !== undefined && Math.abs(contentOffset.y - Math.min(target, farthest)) <= 1;
    const before = { top, heights };
    top = contentOffset.y;
    heights = `${contentSize.height} ${layoutMeasurement.height}`;
    return !isTouched && !isCommand && heights === before.heights && top !== before.top;
  }

  function end() {
    clearTimeout(timer);
    ending?.();
    ending = undefined;
  }

  function touch(isDown: boolean) {
    end();
    target = undefined;
    isTouched = isDown;
  }

  const all = {
    onScroll(event) {
      if (isByReader(event)) {
        target = undefined;
        if (!ending) latest.onScrollBeginDrag?.(event);
        ending = () => {
          latest.onScrollEndDrag?.(event);
          latest.onMomentumScrollEnd?.(event);
        };
        clearTimeout(timer);
        timer = setTimeout(end, restsAfter);
      }
      latest.onScroll?.(event);
    },
    onScrollBeginDrag(event) {
      touch(true);
      latest.onScrollBeginDrag?.(event);
    },
    onScrollEndDrag(event) {
      touch(false);
      latest.onScrollEndDrag?.(event);
    },
    onMomentumScrollBegin(event) {
      touch(true);
      latest.onMomentumScrollBegin?.(event);
    },
    onMomentumScrollEnd(event) {
      touch(false);
      latest.onMomentumScrollEnd?.(event);
    },
  } satisfies ListEvents;

  return {
    events: all,
    /** Call it after every drawing. */
    update: (events: ListEvents) => void (latest = events),
    /** Call it with each command that moves the page. */
    expect: (y: number) => void (target = y),
    stop: () => clearTimeout(timer),
  };
}
