import { type ReactNode, startTransition, useEffect, useRef, useState } from "react";
import { ScrollView, type StyleProp, type ViewStyle } from "react-native";
import type { Appearance, DesignTokens } from "#ui/theme/tokens.ts";
import { MarkdownView } from "./chat-markdown.tsx";
import { documentParser } from "./parse/parse.ts";

export interface MarkdownDocumentProps {
  children: string;
  palette: DesignTokens;
  colorScheme: Appearance;
  /** Scrolls with the text. */
  header?: ReactNode;
  contentStyle: StyleProp<ViewStyle>;
}

/** In pieces of text, as `costOf` counts them. */
const STEP = 3000;
/** Views enough for any phone. The rest of a longer file is plain text. */
const MOST = 100_000;
/** How many screens are ready below the one that is being read. */
const SCREENS_AHEAD = 3;

/** A whole file, which may be a book. It is rendered step by step, as far as somebody reads. */
export function MarkdownDocument({ children: text, ...props }: MarkdownDocumentProps) {
  const { blocks, readOn } = useDocument(text);
  const page = useRef({ height: 0, content: 0, offset: 0 });

  function look(change: Partial<typeof page.current>) {
    Object.assign(page.current, change);
    const { height, content, offset } = page.current;
    if (height > 0 && content - offset < height * (1 + SCREENS_AHEAD)) readOn();
  }

  return (
    <ScrollView
      tabIndex={0}
      contentContainerStyle={props.contentStyle}
      scrollEventThrottle={16}
      onLayout={({ nativeEvent }) => look({ height: nativeEvent.layout.height })}
      onContentSizeChange={(_width, content) => look({ content })}
      onScroll={({ nativeEvent }) => look({ offset: nativeEvent.contentOffset.y })}
    >
      {props.header}
      <MarkdownView blocks={blocks} palette={props.palette} colorScheme={props.colorScheme} />
    </ScrollView>
  );
}

/** What is drawn of a text so far. */
function useDocument(text: string) {
  const [parse] = useState(documentParser);
  const [budget, setBudget] = useState(STEP);
  const blocks = parse(text, budget);
  const source = blocks.at(-1)?.type === "source" ? blocks.at(-1) : undefined;
  const hasMore = source !== undefined && budget < MOST;

  function readOn() {
    if (hasMore) startTransition(() => setBudget(budget + STEP));
  }

  const left = source?.content.length;
  const leftBefore = useRef<number | undefined>(text.length);
  useEffect(() => {
    // The next block can need several steps. Until then the page doesn't grow, and nothing asks again.
    if (left === leftBefore.current) readOn();
    leftBefore.current = left;
  });
  return { blocks: hasMore ? blocks.slice(0, -1) : blocks, readOn };
}
