import { StyleSheet, Text, View, type ViewStyle } from "react-native";
import type { FittingLineProps } from "./fitting-line.tsx";
import { systemFont } from "./overlay-look.ts";

export type * from "./fitting-line.tsx";

const SMALLEST = 0.7;

let canvas: CanvasRenderingContext2D | null | undefined;

function widthOf(text: string, font: string): number {
  canvas ??= document.createElement("canvas").getContext("2d");
  if (canvas) canvas.font = font;
  return Math.ceil(canvas?.measureText(text).width ?? 0) + 1;
}

/** The style sheet does the shrinking: the text follows the width of the box around it. */
export function FittingLine({ style, children = "", ...text }: FittingLineProps) {
  const { fontSize = 14, fontWeight = "normal" } = StyleSheet.flatten(style) ?? {};
  const width = widthOf(children, `${fontWeight} ${fontSize}px ${systemFont}`);
  const fontSizeNow: object = {
    fontSize: `clamp(${SMALLEST * fontSize}px, ${(100 * fontSize) / width}cqi, ${fontSize}px)`,
  };
  return (
    <View style={[styles.box, { width }]}>
      <Text numberOfLines={1} {...text} style={[style, fontSizeNow]}>
        {children}
      </Text>
    </View>
  );
}

const container: object = { containerType: "inline-size" };
const styles = StyleSheet.create({ box: { maxWidth: "100%", ...container } satisfies ViewStyle });
