import { type ReactNode, type Ref, useImperativeHandle, useRef } from "react";
import { ScrollView } from "react-native";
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

const holdFirstVisible = { minIndexForVisible: 0 };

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
  const page = useRef<ScrollView>(null);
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
      maintainVisibleContentPosition={holdFirstVisible}
      contentContainerStyle={{ paddingTop, paddingBottom, paddingHorizontal: paddingSide }}
      scrollEventThrottle={16}
      keyboardDismissMode="on-drag"
      keyboardShouldPersistTaps="handled"
      accessibilityLabel={label}
    >
      {oldestEnd}
      {rows}
      {newestEnd}
    </ScrollView>
  );
}
