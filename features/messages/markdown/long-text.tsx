import { startTransition, useEffect, useState } from "react";
import { type StyleProp, Text, type TextStyle, View } from "react-native";
import { textBoundary } from "#shared/text/plain-text.ts";

const PIECE_LENGTH = 4000;
const PIECES_AT_ONCE = 10;

/** Plain text of any length. It is laid out piece by piece, so that the app answers in between. */
export function LongText({ text, style }: { text: string; style: StyleProp<TextStyle> }) {
  const pieces = piecesOf(text);
  const [count, setCount] = useState(PIECES_AT_ONCE);
  const hasMore = count < pieces.length;
  useEffect(() => {
    if (!hasMore) return undefined;
    const frame = requestAnimationFrame(() =>
      startTransition(() => setCount(count + PIECES_AT_ONCE)),
    );
    return () => cancelAnimationFrame(frame);
  }, [hasMore, count]);
  return (
    <View>
      {pieces.slice(0, count).map((piece, index) => (
        <Text key={index} style={style}>
          {piece}
        </Text>
      ))}
    </View>
  );
}

/** Cuts at the end of a line, else behind a word, else anywhere. */
function piecesOf(text: string): string[] {
  const pieces: string[] = [];
  let start = 0;
  while (text.length - start > PIECE_LENGTH) {
    const most = text.slice(start, textBoundary(text, start + PIECE_LENGTH));
    const gap = most.lastIndexOf(most.includes("\n") ? "\n" : " ");
    const length = gap === -1 ? most.length : gap + 1;
    pieces.push(most.slice(0, length).replace(/\n$/, ""));
    start += length;
  }
  return [...pieces, text.slice(start)];
}
