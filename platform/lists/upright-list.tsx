import { memo, type ReactNode, useImperativeHandle, useLayoutEffect, useState } from "react";
import { View } from "react-native";
import { HistoryPage, type OnRowHeight } from "#platform/lists/history-page.tsx";
import { createEndFollowing } from "./follow-end.ts";
import type { LiveListProps } from "./live-list.tsx";

/** The live list for screen readers, which follow the order of the views. */
export function UprightList<Item>({
  ref,
  items,
  keyOf,
  renderItem,
  ...props
}: LiveListProps<Item>) {
  const [{ page, events, update, scrollToOffset, hold }] = useState(() =>
    createEndFollowing(props),
  );
  useLayoutEffect(() => update(props));
  useImperativeHandle(ref, () => ({ scrollToOffset, hold }), [scrollToOffset, hold]);
  return (
    <HistoryPage
      {...props}
      {...events}
      ref={page}
      opensAtEnd
      items={items.map((item) => ({ id: keyOf(item), item })).toReversed()}
      renderRow={({ id, item }, _index, onHeight) => (
        <Row key={id} id={id} item={item} render={renderItem} onHeight={onHeight} />
      )}
    />
  );
}

interface RowProps {
  id: string;
  item: unknown;
  render(item: unknown): ReactNode;
  onHeight: OnRowHeight;
}

// The compiler doesn't memoise what is made in a loop.
const Row = memo(function Row({ id, item, render, onHeight }: RowProps) {
  return (
    // Android holds one of these in its place, so none may be left out of its tree.
    <View
      collapsable={false}
      onLayout={({ nativeEvent }) => onHeight(id, nativeEvent.layout.height)}
    >
      {render(item)}
    </View>
  );
});
