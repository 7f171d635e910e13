import { startTransition, useEffect, useState } from "react";
import { type StyleProp, Text, type TextStyle, View } from "react-native";
import { inShortRuns } from "./parse/budget.ts";

/** So many letters are laid out at once: most texts whole, for nobody wants to see one run past. */
const step = 50_000;

/** Plain text of any length. It is laid out step by step, so that the app answers in between. */
export function LongText({ text, style }: { text: string; style: StyleProp<TextStyle> }) {
  const [end, setEnd] = useState(step);
  const hasMore = end < text.length;
  useEffect(() => {
    if (!hasMore) return undefined;
    const frame = requestAnimationFrame(() => startTransition(() => setEnd(end + step)));
    return () => cancelAnimationFrame(frame);
  }, [hasMore, end]);
  return (
    <View>
      {Array.from(text.matchAll(piece))
        .filter(({ index }) => index < end)
        .map(({ 0: each, index }) => (
          <Text key={index} style={style}>
            {inShortRuns(each.replace(/\n$/, ""))}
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
