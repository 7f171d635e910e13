import { type ReactNode, type RefObject, useLayoutEffect, useState } from "react";
import { type LayoutChangeEvent, View, type ViewProps } from "react-native";
import { createCellPlaces, onUserScroll } from "#platform/lists/cell-places.ts";
import type { ListScrollEvent } from "#platform/lists/live-list.tsx";
import type { InboxSignal } from "../views/types.ts";
import { createJumpTracker, type TrackedList } from "./jump-tracker.ts";
import { UnreadJumpPills } from "./unread-jump-pills.tsx";

interface JumpPillsInput {
  /** One for each item of the list, as the keys are. */
  signals: readonly InboxSignal[];
  keys: readonly string[];
  listRef: RefObject<{ scrollToOffset(to: { offset: number; animated: boolean }): void } | null>;
  topInset: number;
  bottomInset: number;
}

/** Pills that lead to unread chats out of sight. `listProps` go onto the list, `overlay` over it. */
export function useUnreadJumpPills({ signals, keys, listRef, ...insets }: JumpPillsInput) {
  const { topInset, bottomInset } = insets;
  const [{ tracker, listProps, update }] = useState(() => followList(insets));
  useLayoutEffect(() => {
    const scrollTo = (offset: number, animated: boolean) =>
      listRef.current?.scrollToOffset({ offset, animated });
    update({ keys, topInset, bottomInset, scrollTo });
  }, [update, keys, topInset, bottomInset, listRef]);
  return {
    listProps,
    overlay: <UnreadJumpPills tracker={tracker} signals={signals} {...insets} />,
  };
}

interface InboxCellProps extends Pick<ViewProps, "style" | "onLayout"> {
  cellKey: string;
  children: ReactNode;
  /** The list keeps the focused cell rendered. */
  onFocusCapture?: ViewProps["onFocusCapture"];
}

function followList(insets: Pick<TrackedList, "topInset" | "bottomInset">) {
  const tracker = createJumpTracker({ ...insets, keys: [], scrollTo: () => {} });
  const places = createCellPlaces();

  function InboxCell({ cellKey, style, onLayout, onFocusCapture, children }: InboxCellProps) {
    function measure(event: LayoutChangeEvent) {
      onLayout?.(event);
      const { y, height } = event.nativeEvent.layout;
      // In a browser a covered screen has no size.
      if (height > 0) tracker.onCells([[cellKey, { y, height }]]);
    }
    return (
      <View
        ref={(view) => places.keep(cellKey, view)}
        style={style}
        onLayout={measure}
        onFocusCapture={onFocusCapture}
      >
        {children}
      </View>
    );
  }

  return {
    tracker,
    update(list: TrackedList) {
      tracker.update(list);
      tracker.onCells(places.read());
    },
    listProps: {
      CellRendererComponent: InboxCell,
      scrollEventThrottle: 16,
      scrollToOverflowEnabled: true,
      ...onUserScroll(tracker.stopJump),
      onScroll: ({ nativeEvent }: ListScrollEvent) =>
        tracker.onView({
          offset: nativeEvent.contentOffset.y,
          viewportHeight: nativeEvent.layoutMeasurement.height,
          contentHeight: nativeEvent.contentSize.height,
        }),
      onLayout: ({ nativeEvent }: LayoutChangeEvent) =>
        tracker.onView({ viewportHeight: nativeEvent.layout.height }),
      onContentSizeChange(_width: number, height: number) {
        tracker.onCells(places.read());
        tracker.onContentHeight(height);
      },
    },
  };
}
