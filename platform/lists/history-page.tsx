import { type ComponentRef, type ReactNode, type Ref, useImperativeHandle, useRef } from "react";
import { ScrollView, View } from "react-native";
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
}

/** Not the first child: above the rows stands a control, which stays at the top. */
const holdFirstRow = { minIndexForVisible: 1 };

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
  ...events
}: HistoryPageProps<Item>) {
  const { rows, followScroll } = useNearRows({ items, renderRow });
  const page = useRef<ComponentRef<typeof ScrollView>>(null);
  useImperativeHandle(
    ref,
    () => ({
      scrollTo: (target) => page.current?.scrollTo(target),
      rowTop: () => undefined,
    }),
    [],
  );
  return (
    <ScrollView
      ref={page}
      {...events}
      onScroll={(event) => {
        events.onScroll?.(event);
        followScroll(event);
      }}
      maintainVisibleContentPosition={holdFirstRow}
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
