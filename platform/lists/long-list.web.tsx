import {
  memo,
  type ReactNode,
  startTransition,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useRef,
  useState,
} from "react";
import { ScrollView, type ScrollViewInstance } from "react-native";
import type { LongListProps } from "./long-list.tsx";

export type * from "./long-list.tsx";

/**
 * All rows come into the page, a few with each frame, and stay there. Scrolling then renders nothing,
 * and the browser's own search finds every row. A virtual list would render all the rows around the
 * view again for each one that it adds.
 */
export function LongList<Item>({
  ref,
  items,
  keyOf,
  renderItem,
  header,
  empty,
  footer,
  refreshing: _refreshing, // a page can't be pulled down
  onRefresh: _onRefresh,
  onRowPlaces,
  onUserScroll,
  onContentSizeChange,
  ...view
}: LongListProps<Item>) {
  const box = useRef<ScrollViewInstance>(null);
  const rows = useRef<HTMLDivElement>(null);
  const drawn = useDrawnCount(items.length);
  const keys = items.slice(0, drawn).map(keyOf);

  function tellPlaces() {
    if (!rows.current || rows.current.offsetHeight === 0) return; // another screen covers it
    // The rows to come may be in view too, and would be taken for hidden ones until then.
    const isFull = rows.current.getBoundingClientRect().bottom > innerHeight;
    if (drawn < items.length && !isFull) return;
    const places = Array.from(rows.current.children, (row) =>
      row instanceof HTMLElement ? { y: row.offsetTop, height: row.offsetHeight } : undefined,
    );
    onRowPlaces(keys.flatMap((key, index) => (places[index] ? [[key, places[index]]] : [])));
  }

  // Rows may come or change their places while the list stays as high as it was.
  const tellLatest = useEffectEvent(tellPlaces);
  useEffect(() => tellLatest(), [items, drawn]);

  useImperativeHandle(
    ref,
    () => ({
      scrollToOffset: ({ offset, animated }) => box.current?.scrollTo({ y: offset, animated }),
    }),
    [],
  );

  return (
    <ScrollView
      ref={box}
      {...view}
      {...{ onWheel: onUserScroll, onPointerDown: onUserScroll, onKeyDown: onUserScroll }}
      onContentSizeChange={(width, height) => {
        tellPlaces();
        onContentSizeChange?.(width, height);
      }}
    >
      {header}
      {items.length === 0 ? empty : null}
      <div ref={rows}>
        {items.slice(0, drawn).map((item) => (
          <Row key={keyOf(item)} item={item} render={renderItem} />
        ))}
      </div>
      {footer}
    </ScrollView>
  );
}

const atFirst = 12;
const inAFrame = 4;

function useDrawnCount(all: number): number {
  const [drawn, setDrawn] = useState(atFirst);
  useEffect(() => {
    if (drawn >= all) return undefined;
    const frame = requestAnimationFrame(() => startTransition(() => setDrawn(drawn + inAFrame)));
    return () => cancelAnimationFrame(frame);
  }, [drawn, all]);
  return drawn;
}

interface RowProps {
  item: unknown;
  render(row: { item: unknown }): ReactNode;
}

// The compiler doesn't memoise what is made in a loop.
const Row = memo(function Row({ item, render }: RowProps) {
  return <div style={styles.row}>{render({ item })}</div>;
});

const styles = { row: { display: "flex", flexDirection: "column" } } as const;
