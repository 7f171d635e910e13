import { nearEnd } from "#shared/thread/near-end.ts";
import type { HistoryPageHandle } from "./history-page.tsx";
import type { ListEvents, ListScrollEvent, LiveListEvents, LiveListHandle } from "./live-list.tsx";

export interface EndFollowing extends LiveListHandle {
  page: { current: HistoryPageHandle | null };
  /** For the page. */
  events: Required<ListEvents>;
  /** Call it after every drawing. */
  update: (events: LiveListEvents) => void;
}

type SizeEvent = "onLayout" | "onContentSizeChange";

/**
 * Keeps a page that reads from top to bottom at its newest end, until the reader leaves it. The events
 * that it hands on count from that end, as those of the live list do.
 */
export function createEndFollowing(latest: LiveListEvents): EndFollowing {
  const page: EndFollowing["page"] = { current: null };
  let following = true;
  let held = false; // the next change of height leaves the view where it is
  let isKnownAway = false; // the events have told that the end is out of reach
  let top = 0;
  let view = { width: 0, height: 0 };
  let content = { width: 0, height: 0 };

  const distance = () => Math.max(0, content.height - view.height - top);
  const scrollEvent = (): ListScrollEvent => ({
    nativeEvent: {
      contentOffset: { x: 0, y: distance() },
      contentSize: content,
      layoutMeasurement: view,
    },
  });

  function moveTo(offset: number) {
    if (view.height === 0 || content.height === 0) return; // the page opens at its end by itself
    top = Math.max(0, content.height - view.height - offset);
    page.current?.scrollTo({ y: top, animated: false });
  }

  function take({ nativeEvent }: ListScrollEvent) {
    // Rows that come, go or grow above the view change its position, too.
    const isSame = nativeEvent.contentSize.height === content.height;
    const moved = isSame ? nativeEvent.contentOffset.y - top : 0;
    top = nativeEvent.contentOffset.y;
    view = nativeEvent.layoutMeasurement;
    content = nativeEvent.contentSize;
    if (moved < 0 && distance() > 1) following = false;
    if (moved > 0 && distance() <= nearEnd) following = true;
    isKnownAway = distance() > nearEnd;
  }

  const handOn = (name: Exclude<keyof ListEvents, SizeEvent>) => (event: ListScrollEvent) => {
    take(event);
    latest[name]?.(scrollEvent());
  };

  /** Text that grows below the view takes the end away without a gesture. */
  function tellPlace() {
    if (following || isKnownAway || distance() <= nearEnd) return;
    isKnownAway = true;
    latest.onReachChange?.(scrollEvent());
  }

  return {
    page,
    update: (events) => void (latest = events),
    events: {
      onScroll: handOn("onScroll"),
      onScrollBeginDrag: handOn("onScrollBeginDrag"),
      onScrollEndDrag: handOn("onScrollEndDrag"),
      onMomentumScrollBegin: handOn("onMomentumScrollBegin"),
      onMomentumScrollEnd: handOn("onMomentumScrollEnd"),
      onLayout(event) {
        view = event.nativeEvent.layout;
        if (following) moveTo(0);
        latest.onLayout?.(event);
      },
      onContentSizeChange(width, height) {
        content = { width, height };
        if (held) following = distance() <= nearEnd;
        else if (following) moveTo(0);
        held = false;
        latest.onContentSizeChange?.(width, height);
        tellPlace();
      },
    },
    scrollToOffset({ offset }) {
      following = offset <= 0;
      moveTo(offset);
    },
    hold: () => void (held = true),
  };
}
