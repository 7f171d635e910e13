import { StyleSheet } from "react-native";
import type { Colors } from "../theme/appearance.ts";
import { fontWeight, typeScale } from "../theme/tokens.ts";

export const createSettingsStyles = (native: Colors) =>
  StyleSheet.create({
    group: { gap: 7 },
    groupLabel: { ...typeScale.caption, color: native.secondaryLabel, paddingStart: 16 },
    footer: { ...typeScale.caption, color: native.secondaryLabel, paddingHorizontal: 16 },
    card: {
      borderRadius: 16,
      borderCurve: "continuous",
      overflow: "hidden",
      backgroundColor: native.groupedCell,
    },
    separator: {
      height: Math.min(1, StyleSheet.hairlineWidth * 2), // A browser calls a whole point a hairline.
      marginStart: 16,
      backgroundColor: native.separator,
    },
    row: {
      minHeight: 52,
      paddingHorizontal: 16,
      paddingVertical: 12,
      flexDirection: "row",
      alignItems: "center",
      gap: 12,
      outlineOffset: -2, // The card cuts off what lies outside it.
    },
    compactLabel: { paddingStart: 12 },
    compactSeparator: { marginStart: 12 },
    compactRow: { paddingHorizontal: 12, gap: 8 },
    /** A value that has no room beside its title stands below it, so that no word is broken. */
    texts: {
      flex: 1,
      minWidth: 0,
      flexDirection: "row",
      flexWrap: "wrap",
      alignItems: "center",
      columnGap: 12,
      rowGap: 2,
    },
    titleColumn: { flex: 1, minWidth: "40%", gap: 2 },
    wholeTitle: { flexBasis: "auto" },
    /** A name in Arabic starts where those of the other rows do, and not at the far end. */
    atStart: { alignSelf: "flex-start", maxWidth: "100%" },
    stackedSwitch: { alignSelf: "flex-start", marginTop: 6 },
    title: { color: native.label, fontSize: 17 },
    prominent: { fontSize: 20, fontWeight: fontWeight.semibold },
    detail: { ...typeScale.caption, color: native.secondaryLabel },
    destructive: { color: native.destructive },
    value: { flexShrink: 1, maxWidth: "100%", color: native.secondaryLabel, fontSize: 17 },
    inset: { paddingHorizontal: 16 },
    failure: { padding: 16 },
    placeholder: { alignItems: "center", gap: 12, paddingHorizontal: 24, paddingVertical: 48 },
    placeholderText: { ...typeScale.body, color: native.secondaryLabel, textAlign: "center" },
    dimmed: { opacity: 0.45 },
  });
