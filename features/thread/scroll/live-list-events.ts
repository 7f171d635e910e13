import type { ListScrollEvent, LiveListEvents } from "#platform/lists/live-list.tsx";
import type { ScrollCommand, ThreadScrollState } from "../history/scrolled-list.ts";
import type { ThreadScrollBehavior } from "./thread-scroll-behavior.ts";
import type { LatestRowKey } from "./types.ts";

/** How long the list has to stand still, in milliseconds, before a gesture counts as over. */
const settlesAfter = 200;
const settlesAfterFling = 1000;

interface LiveListOptions {
  behavior: ThreadScrollBehavior;
  performScroll: (command: ScrollCommand | undefined) => void;
  publish: (state: ThreadScrollState) => void;
  /** Whether the growth of the list comes from an older page. Asking takes the answer away. */
  takeOlderPage: () => boolean;
  /** Whether the list shows something else than the newest messages. */
  isElsewhere: () => boolean;
  latestRowKey: () => LatestRowKey;
}

/** What happens on the live list, put to the scroll behavior, whose answers are carried out. */
export function createLiveListEvents(options: LiveListOptions) {
  const { behavior, performScroll, publish } = options;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isFlung = false;

  function settle() {
    stopSettling();
    performScroll(behavior.onUserMomentumEnd());
    publish(behavior.state());
  }

  function stopSettling() {
    clearTimeout(timer);
    isFlung = false;
  }

  /** Momentum events don't always come. */
  function settleSoon() {
    clearTimeout(timer);
    timer = setTimeout(settle, isFlung ? settlesAfterFling : settlesAfter);
  }

  const follow = ({ nativeEvent }: ListScrollEvent) =>
    publish(behavior.onUserScroll(nativeEvent.contentOffset.y));

  const events: LiveListEvents = {
    onScrollBeginDrag() {
      stopSettling();
      behavior.onUserDragStart();
    },
    onScroll(event) {
      if (!behavior.isTrackingUserScroll()) return;
      settleSoon();
      follow(event);
    },
    onScrollEndDrag(event) {
      if (behavior.isTrackingUserScroll()) follow(event);
      behavior.onUserDragEnd();
      settleSoon();
    },
    onMomentumScrollBegin() {
      isFlung = true;
      settleSoon();
    },
    onMomentumScrollEnd(event) {
      if (behavior.isTrackingUserScroll()) follow(event);
      settle();
    },
    onReachChange(event) {
      // Like a gesture, it ends the following of an own message.
      behavior.onUserDragStart();
      behavior.onUserDragEnd();
      follow(event);
      settle();
    },
    onLayout({ nativeEvent }) {
      performScroll(behavior.onLayout(nativeEvent.layout.height));
      publish(behavior.state());
    },
    onContentSizeChange(_width, height) {
      publish(behavior.onContentSizeChanged(height));
      if (options.takeOlderPage()) return;
      performScroll(behavior.onContentChanged(options.isElsewhere(), options.latestRowKey()));
      publish(behavior.state());
    },
  };
  return { events, stopSettling };
}
