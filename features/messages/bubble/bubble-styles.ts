import { StyleSheet } from "react-native";
import { fontWeight, typeScale } from "#ui/theme/tokens.ts";

export const bubbleStyles = StyleSheet.create({
  /** What a message is made of, one below the other. */
  column: { maxWidth: "100%", gap: 8 },
  fullWidth: { width: "100%", gap: 8 },
  bubble: {
    flexShrink: 1,
    maxWidth: "100%",
    paddingHorizontal: 14,
    paddingVertical: 12,
    borderRadius: 20,
    borderCurve: "continuous",
  },
  /** Who speaks, above the text: at its start, whichever way the name is written. */
  smallPrint: {
    ...typeScale.footnote,
    alignSelf: "flex-start",
    maxWidth: "100%",
    fontWeight: fontWeight.semibold,
  },
  /** What bots and channels tell each other. */
  event: { fontSize: 13.5, lineHeight: 18 },
});
