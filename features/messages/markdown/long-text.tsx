import { startTransition, useEffect, useState } from "react";
import { type StyleProp, Text, type TextStyle, View } from "react-native";
import { inShortRuns } from "./parse/budget.ts";

/** Plain text of any length. It is laid out piece by piece, so that the app answers in between. */
export function LongText({ text, style }: { text: string; style: StyleProp<TextStyle> }) {
  const pieces = piecesOf(text);
  const [count, setCount] = useState(1);
  const hasMore = count < pieces.length;
  useEffect(() => {
    if (!hasMore) return undefined;
    const frame = requestAnimationFrame(() => startTransition(() => setCount(count + 1)));
    return () => cancelAnimationFrame(frame);
  }, [hasMore, count]);
  return (
    <View>
      {pieces.slice(0, count).map((each, index) => (
        <Text key={index} style={style}>
          {inShortRuns(each)}
        </Text>
      ))}
    </View>
  );
}

/**
 * A piece stands on lines of its own. So it ends where a line does, and only in one of more than
 * 20,000 letters behind a word, or anywhere.
 */
const piece = /[^]{0,4000}\n|[^]{1,4000}$|[^\n]{1,20000}(?:\n|$)|[^\n]{1,20000}\s|[^\n]{1,20000}/gu;

const piecesOf = (text: string): string[] =>
  (text.match(piece) ?? []).map((each) => each.replace(/\n$/, ""));
