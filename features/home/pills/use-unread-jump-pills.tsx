/*
 * Connects a list to a jump tracker and to the pills drawn over it. The list's events reach the
 * tracker through `listProps`, and the tracker scrolls back through `listRef`. One tracker lives
 * as long as the component, and a layout effect hands it the current keys and insets.
 */
import { type RefObject, useLayoutEffect, useState } from "react";
import type { LayoutChangeEvent } from "react-native";
import type { ListScrollEvent } from "#platform/lists/live-list.tsx";
import type { LongListHandle } from "#platform/lists/long-list.tsx";
import type { InboxSignal } from "../types.ts";
import { createJumpTracker, type TrackedList } from "./jump-tracker.ts";
import { UnreadJumpPills } from "./unread-jump-pills.tsx";

interface JumpPillsInput {
  /** One for each item of the list, as the keys are. */
  signals: readonly InboxSignal[];
  /**
   * They have to be unique, because the tracker stores and finds rows by key.
   */
  keys: readonly string[];
  listRef: RefObject<LongListHandle | null>;
  topInset: number;
  bottomInset: number;
  /** Hears which item a pill has led to. */
  onJump?: ((index: number) => void) | undefined;
}

/** Pills that lead to unread chats out of sight. `listProps` go onto the list, `overlay` over it. */
export function useUnreadJumpPills({ signals, keys, listRef, onJump, ...insets }: JumpPillsInput) {
  const { topInset, bottomInset } = insets;
  // The insets count here for the first render alone; later ones arrive through `update`. The
  // handlers keep their identity between renders.
  const [{ tracker, listProps }] = useState(() => followList(insets));
  useLayoutEffect(() => {
    const scrollTo = (offset: number, animated: boolean) =>
      listRef.current?.scrollToOffset({ offset, animated });
    tracker.update({ keys, topInset, bottomInset, scrollTo });
  }, [tracker, keys, topInset, bottomInset, listRef]);
  return {
    listProps,
    /** Which items can be seen. */
    range: tracker.range,
    seek: tracker.seek,
    overlay: <UnreadJumpPills {...{ tracker, signals, onJump }} {...insets} />,
  };
}

/**
 * Starts with no keys and a `scrollTo` that does nothing, until the first `update` brings the real
 * ones.
 */
function followList(insets: Pick<TrackedList, "topInset" | "bottomInset">) {
  const tracker = createJumpTracker({ ...insets, keys: [], scrollTo: () => {} });
  return {
    tracker,
    listProps: {
      scrollEventThrottle: 16,
      scrollToOverflowEnabled: true,
      onRowPlaces: tracker.onCells,
      onUserScroll: tracker.stopJump,
      onScroll: ({ nativeEvent }: ListScrollEvent) =>
        tracker.onView({
          offset: nativeEvent.contentOffset.y,
          viewportHeight: nativeEvent.layoutMeasurement.height,
          contentHeight: nativeEvent.contentSize.height,
        }),
      // Without a viewport height the tracker computes no range, so this lets pills appear before
      // the first scroll.
      onLayout: ({ nativeEvent }: LayoutChangeEvent) =>
        tracker.onView({ viewportHeight: nativeEvent.layout.height }),
      onContentSizeChange: (_width: number, height: number) => tracker.onContentHeight(height),
    },
  };
}
