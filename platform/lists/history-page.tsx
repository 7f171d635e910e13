import {
  type ComponentRef,
  type ReactNode,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { ScrollView, View } from "react-native";
import { tellAllGestures } from "./gestureless-scroll.ts";
import type { ListEvents } from "./live-list.tsx";
import { type PageRows, useNearRows } from "./use-near-rows.tsx";

export type { OnRowHeight } from "./use-near-rows.tsx";

export interface HistoryPageHandle {
  scrollTo(target: { y: number; animated?: boolean }): void;
  /**
   * Where a row stands now. Undefined on phones, whose rows report every move by themselves; in a
   * browser they only report a new size.
   */
  rowTop(index: number): number | undefined;
}

/** Here `contentOffset` of the events counts from the top. */
export interface HistoryPageProps<Item extends { id: string }> extends ListEvents, PageRows<Item> {
  ref?: Ref<HistoryPageHandle>;
  label: string;
  oldestEnd?: ReactNode;
  newestEnd?: ReactNode;
  paddingTop?: number;
  paddingBottom?: number;
  paddingSide?: number;
  maxWidth?: number;
  /** For the live list of a phone. A browser has one of its own. */
  opensAtEnd?: boolean;
}

/**
 * Not the first child, a control that stays at the top, and not the oldest row: its date may go when
 * older rows come, and then its text would move, though the row is held.
 */
const holdRow = { minIndexForVisible: 2 };

/** Android stops at the end of the content, whose height is known only to it at this moment. */
const farBelow = { x: 0, y: 1_000_000 };

/** Reads from top to bottom. What is being read stays where it is while rows come in above it. */
export function HistoryPage<Item extends { id: string }>({
  ref,
  label,
  items,
  renderRow,
  oldestEnd,
  newestEnd,
  paddingTop,
  paddingBottom,
  paddingSide,
  maxWidth,
  opensAtEnd = false,
  ...events
}: HistoryPageProps<Item>) {
  const { rows, followScroll } = useNearRows({ items, renderRow });
  const page = useRef<ComponentRef<typeof ScrollView>>(null);
  const [gestures] = useState(() => tellAllGestures(events));
  useLayoutEffect(() =>
    gestures.update({
      ...events,
      onScroll(event) {
        events.onScroll?.(event);
        followScroll(event);
      },
    }),
  );
  useEffect(() => gestures.stop, [gestures]);
  useImperativeHandle(
    ref,
    () => ({
      scrollTo(target) {
        gestures.expect(target.y);
        page.current?.scrollTo(target);
      },
      rowTop: () => undefined,
    }),
    [gestures],
  );
  return (
    <ScrollView
      ref={page}
      {...events}
      {...gestures.events}
      contentOffset={opensAtEnd ? farBelow : undefined}
      maintainVisibleContentPosition={holdRow}
      contentContainerStyle={{
        paddingTop,
        paddingBottom,
        paddingHorizontal: paddingSide,
        width: "100%",
        maxWidth,
        alignSelf: "center",
      }}
      scrollEventThrottle={16}
      keyboardDismissMode="on-drag"
      keyboardShouldPersistTaps="handled"
      accessibilityLabel={label}
    >
      <View collapsable={false}>{oldestEnd}</View>
      {rows}
      {newestEnd}
    </ScrollView>
  );
}
