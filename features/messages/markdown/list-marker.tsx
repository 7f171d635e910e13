import { useContext } from "react";
import { StyleSheet, Text, useWindowDimensions, View } from "react-native";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { MAX_FONT_SCALE, typeScale } from "#ui/theme/tokens.ts";
import { MarkdownRenderContext } from "./contexts.ts";
import type { MarkdownNode } from "./parse/nodes.ts";
import { markdownStyles } from "./styles.ts";

export interface ListMarkerProps {
  item: MarkdownNode;
  /** Absent in a list without numbers. */
  number: number | undefined;
  /** How many the list's largest number has. */
  digits: number;
  /** Whether the item reads against the interface, and has its marker on the far side. */
  isOpposite: boolean;
}

/** What stands before a list's item: its number, a dot, or the box of a task. */
export function ListMarker({ item, number, digits, isOpposite }: ListMarkerProps) {
  const { palette } = useContext(MarkdownRenderContext);
  if (item.task) return <TaskBox isDone={item.task === "done"} />;
  if (number !== undefined) {
    return (
      <NumberColumn digits={digits} delimiter={item.markup} isOpposite={isOpposite}>
        {number}
      </NumberColumn>
    );
  }
  return (
    <View style={[styles.line, isOpposite ? styles.oppositeBullet : styles.bullet]}>
      <LineHeight />
      <View style={[styles.dot, { borderColor: palette.faintForeground }]} />
    </View>
  );
}

/** Makes its row as high as a line of text, at whatever size that is drawn. */
const LineHeight = () => (
  <Text aria-hidden selectable={false} style={typeScale.body}>
    {"\u200B"}
  </Text>
);

function TaskBox({ isDone }: { isDone: boolean }) {
  const { palette } = useContext(MarkdownRenderContext);
  return (
    <View role="checkbox" aria-checked={isDone} aria-disabled style={[styles.line, styles.task]}>
      <LineHeight />
      <NativeSymbol
        ios={isDone ? "checkmark.square.fill" : "square"}
        android={isDone ? "checkbox" : "square-outline"}
        color={isDone ? palette.link : palette.faintForeground}
      />
    </View>
  );
}

interface NumberColumnProps {
  digits: number;
  delimiter: string;
  isOpposite: boolean;
  children: number;
}

/** Wide enough for the list's last number, so that all its numbers and texts line up. */
function NumberColumn({ digits, delimiter, isOpposite, children }: NumberColumnProps) {
  const { palette } = useContext(MarkdownRenderContext);
  const scale = Math.min(useWindowDimensions().fontScale, MAX_FONT_SCALE);
  const width = Math.ceil((digits * 9.6 + (delimiter === ")" ? 5.6 : 4.1)) * scale);
  const side = isOpposite ? styles.oppositeNumber : styles.number;
  return (
    <View style={[styles.line, side, { minWidth: Math.max(18, width) }]}>
      <Text style={markdownStyles(palette).number}>
        {children}
        {delimiter}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: "row", alignItems: "center", alignSelf: "flex-start" },
  bullet: { marginStart: 12, marginEnd: 8 },
  oppositeBullet: { marginStart: 8, marginEnd: 12 },
  // Made of its border, since forced colours take backgrounds away.
  dot: { width: 6, height: 6, borderRadius: 3, borderWidth: 3 },
  task: { marginHorizontal: 4 },
  number: { justifyContent: "flex-end", marginEnd: 8 },
  oppositeNumber: { justifyContent: "flex-start", marginStart: 8 },
});
