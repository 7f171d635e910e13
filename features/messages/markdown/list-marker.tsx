import { useContext } from "react";
import { StyleSheet, Text, useWindowDimensions, View } from "react-native";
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

/** What stands before a list's item: its number or a dot. */
export function ListMarker({ item, number, digits, isOpposite }: ListMarkerProps) {
  const { faintForeground: color } = useContext(MarkdownRenderContext).palette;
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
      <View style={[styles.dot, { borderColor: color, backgroundColor: color }]} />
    </View>
  );
}

/** Makes its row as high as a line of text, at whatever size that is drawn. */
const LineHeight = () => (
  <Text aria-hidden selectable={false} style={typeScale.body}>
    {"\u200B"}
  </Text>
);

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
  bullet: { marginStart: 13, marginEnd: 8 },
  oppositeBullet: { marginStart: 8, marginEnd: 13 },
  // With a border, since forced colours take backgrounds away.
  dot: { width: 5, height: 5, borderRadius: 2.5, borderWidth: 2 },
  number: { justifyContent: "flex-end", marginEnd: 8 },
  oppositeNumber: { justifyContent: "flex-start", marginStart: 8 },
});
