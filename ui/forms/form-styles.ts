import { StyleSheet } from "react-native";
import { READABLE_COLUMN_WIDTH } from "../frame/side-insets.ts";
import type { Colors } from "../theme/appearance.ts";
import { fontWeight, typeScale } from "../theme/tokens.ts";

/** Steps of 12 inside a group, of 24 between groups. On its own, a form stays as narrow as on a phone. */
export const createFormStyles = (native: Colors) =>
  StyleSheet.create({
    page: { flex: 1, backgroundColor: native.page },
    fill: { flex: 1 },
    scroll: { flexGrow: 1 },
    middle: { justifyContent: "center" },
    column: { width: "100%", maxWidth: 448, alignSelf: "center", padding: 24, gap: 24 },
    // In line with the header and with the cards of other settings.
    columnBelowHeader: { maxWidth: READABLE_COLUMN_WIDTH, paddingHorizontal: 16, paddingTop: 12 },
    group: { gap: 12 },
    title: {
      fontSize: 28,
      lineHeight: 34,
      fontWeight: fontWeight.semibold,
      color: native.label,
      textAlign: "center",
    },
    note: { ...typeScale.secondary, color: native.secondaryLabel, textAlign: "center" },
    centred: { alignSelf: "center" },
    fieldGroup: { gap: 6 },
    field: {
      minHeight: 50,
      flexDirection: "row",
      alignItems: "center",
      borderRadius: 12,
      borderCurve: "continuous",
      borderWidth: 2,
      borderColor: "transparent",
      backgroundColor: native.fill,
    },
    fieldOnCard: { backgroundColor: native.secondary },
    headingField: { minHeight: 44, backgroundColor: "transparent" },
    searchField: {
      minHeight: 44,
      paddingStart: 12,
      borderRadius: 22,
      backgroundColor: native.fillPressed,
    },
    focusedField: { borderColor: native.ring },
    wrongField: { borderColor: native.destructive },
    input: {
      flex: 1,
      minWidth: 0,
      alignSelf: "stretch",
      paddingHorizontal: 14,
      paddingVertical: 10,
      fontSize: 17,
      color: native.label,
    },
    searchInput: { marginVertical: -2, paddingStart: 8, paddingVertical: 0 }, // as high as the field
    headingInput: { ...typeScale.secondary, color: native.secondaryLabel },
  });
