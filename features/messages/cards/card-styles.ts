import { StyleSheet } from "react-native";
import { fontWeight, typeScale } from "#ui/theme/tokens.ts";

export const cardStyles = StyleSheet.create({
  /** As wide as its row, up to a width at which lines are still easy to read. */
  card: {
    width: 576,
    maxWidth: "100%",
    padding: 16,
    gap: 12,
    borderRadius: 18,
    borderCurve: "continuous",
  },
  texts: { gap: 4 },
  buttonRow: { flexDirection: "row", flexWrap: "wrap", gap: 8 },
  buttonColumn: { gap: 8 },
  outcome: { ...typeScale.secondary, fontWeight: fontWeight.medium },
});
