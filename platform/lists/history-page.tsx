import { type ComponentRef, type ReactNode, type Ref, useImperativeHandle, useRef } from "react";
import { ScrollView, View } from "react-native";
import type { ListEvents } from "./live-list.tsx";

export interface HistoryPageHandle {
  scrollTo(target: { y: number; animated?: boolean }): void;
  /**
   * Where a row stands now. Undefined on phones, whose rows report every move by themselves; in a
   * browser they only report a new size.
   */
  rowTop(index: number): number | undefined;
}

/** Here `contentOffset` of the events counts from the top. */
export interface HistoryPageProps extends ListEvents {
  ref?: Ref<HistoryPageHandle>;
  label: string;
  /** One element for each message, oldest first. */
  rows: ReactNode;
  oldestEnd?: ReactNode;
  newestEnd?: ReactNode;
  paddingTop?: number;
  paddingBottom?: number;
  paddingSide?: number;
}

/** Not the first child: above the rows stands a control, which stays at the top. */
const holdFirstRow = { minIndexForVisible: 1 };

/** Reads from top to bottom. What is being read stays where it is while rows come in above it. */
export function HistoryPage({
  ref,
  label,
  rows,
  oldestEnd,
  newestEnd,
  paddingTop,
  paddingBottom,
  paddingSide,
  ...events
}: HistoryPageProps) {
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
      maintainVisibleContentPosition={holdFirstRow}
      contentContainerStyle={{ paddingTop, paddingBottom, paddingHorizontal: paddingSide }}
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
