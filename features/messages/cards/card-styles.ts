import { StyleSheet } from "react-native";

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
  titleRow: { flexDirection: "row", alignItems: "center", gap: 10 },
  buttonRow: { flexDirection: "row", flexWrap: "wrap", gap: 8 },
  buttonColumn: { gap: 8 },
  /** Two buttons have half of the row each, or a row each where a label needs more. */
  sharing: { flexGrow: 1, minWidth: "48%" },
});
