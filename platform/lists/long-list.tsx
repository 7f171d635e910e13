import {
  createContext,
  type ReactElement,
  type ReactNode,
  type Ref,
  useContext,
  useImperativeHandle,
  useRef,
} from "react";
import {
  FlatList,
  type LayoutChangeEvent,
  type ScrollViewProps,
  View,
  type ViewProps,
} from "react-native";

export interface LongListHandle {
  scrollToOffset: (to: { offset: number; animated: boolean }) => void;
}

/** Where rows stand in the list's content, by their keys. */
export type RowPlaces = [key: string, place: { y: number; height: number }][];

export interface LongListProps<Item> extends Pick<
  ScrollViewProps,
  | "style"
  | "contentContainerStyle"
  | "scrollEnabled"
  | "scrollEventThrottle"
  | "scrollToOverflowEnabled"
  | "onScroll"
  | "onLayout"
  | "onContentSizeChange"
> {
  ref?: Ref<LongListHandle>;
  items: readonly Item[];
  keyOf: (item: Item) => string;
  /** A row is drawn again only when its item or this function is another one. */
  renderItem: (row: { item: Item }) => ReactElement;
  header: ReactElement;
  /** Stands in place of the rows when there are none. */
  empty: ReactElement;
  footer: ReactElement;
  refreshing: boolean;
  onRefresh: () => void;
  /** Hears of the rows that have come or moved, and maybe of others. */
  onRowPlaces: (places: RowPlaces) => void;
  /** The reader begins to scroll by hand. */
  onUserScroll: () => void;
}

const TellPlaces = createContext<(places: RowPlaces) => void>(() => {});

interface CellProps extends Pick<ViewProps, "style" | "onLayout"> {
  cellKey: string;
  children: ReactNode;
  /** The list keeps the focused cell rendered. */
  onFocusCapture?: ViewProps["onFocusCapture"];
}

/** A phone tells a cell of every move. */
function Cell({ cellKey, style, onLayout, onFocusCapture, children }: CellProps) {
  const tellPlaces = useContext(TellPlaces);
  function measure(event: LayoutChangeEvent) {
    onLayout?.(event);
    const { y, height } = event.nativeEvent.layout;
    tellPlaces([[cellKey, { y, height }]]);
  }
  return (
    <View style={style} onLayout={measure} onFocusCapture={onFocusCapture}>
      {children}
    </View>
  );
}

/** Draws a few rows at a time and often, so that no frame waits for a screen of them. */
export function LongList<Item>({
  ref,
  items,
  keyOf,
  header,
  empty,
  footer,
  onRowPlaces,
  onUserScroll,
  ...view
}: LongListProps<Item>) {
  const list = useRef<FlatList<Item>>(null);
  useImperativeHandle(
    ref,
    () => ({ scrollToOffset: (target) => list.current?.scrollToOffset(target) }),
    [],
  );
  return (
    <TellPlaces value={onRowPlaces}>
      <FlatList
        ref={list}
        {...view}
        data={items}
        keyExtractor={keyOf}
        CellRendererComponent={Cell}
        initialNumToRender={12}
        windowSize={11}
        maxToRenderPerBatch={4}
        updateCellsBatchingPeriod={16}
        ListHeaderComponent={header}
        ListEmptyComponent={empty}
        ListFooterComponent={footer}
        onScrollBeginDrag={onUserScroll}
      />
    </TellPlaces>
  );
}
