import { StyleSheet } from "react-native";
import { mobileTokens } from "#ui/theme/appearance.ts";
import { native } from "#ui/theme/colors.ts";
import { fontWeight, typeScale } from "#ui/theme/tokens.ts";

export const INBOX_ROW = { padding: 16, gap: 12, avatarSize: 62 } as const;

/** In a narrow pane. */
export const COMPACT_INBOX_ROW = { padding: 12, gap: 10 } as const;

/** A row's own padding, inside the shape that a press, the pointer or the open chat fills. */
const rowInset = 4;

/** For `useThemedStyles`: everything that the home screen is drawn with. */
export const createHomeStyles = () =>
  StyleSheet.create({
    ...pageStyles(),
    ...headerStyles(),
    ...rowStyles(),
    ...tileStyles(),
    ...headingStyles(),
  });

const pageStyles = () =>
  ({
    screen: { flex: 1, backgroundColor: native.page },
    centered: { alignItems: "center", justifyContent: "center" },
    listArea: { flex: 1 },
    list: { flexGrow: 1, paddingBottom: 32 },
    error: { color: native.secondaryLabel, paddingHorizontal: 20, paddingBottom: 8 },
    empty: {
      color: native.secondaryLabel,
      fontSize: 16,
      paddingHorizontal: 20,
      paddingTop: 28,
    },
    recoveryAction: { minHeight: 44, justifyContent: "center", paddingHorizontal: 20 },
    emptyPane: { ...typeScale.secondary, color: native.secondaryLabel, textAlign: "center" },
  }) as const;

const headerStyles = () =>
  ({
    header: {
      flexDirection: "row",
      alignItems: "center",
      justifyContent: "space-between",
      paddingHorizontal: 16,
      paddingTop: 8,
      paddingBottom: 10,
    },
    headerActions: {
      flexDirection: "row",
      padding: 2,
      borderRadius: 22,
      backgroundColor: native.fillPressed,
    },
    circleButton: {
      width: 44,
      height: 44,
      borderRadius: 22,
      alignItems: "center",
      justifyContent: "center",
      backgroundColor: native.fillPressed,
    },
    headerButton: {
      width: 40,
      height: 40,
      borderRadius: 20,
      alignItems: "center",
      justifyContent: "center",
    },
    headerButtonActive: { backgroundColor: native.fill },
    headerButtonAccent: { backgroundColor: mobileTokens().primary },
    profileInitials: { color: native.label, fontSize: 15, fontWeight: fontWeight.semibold },
  }) as const;

const rowStyles = () =>
  ({
    row: {
      flexDirection: "row",
      alignItems: "center",
      gap: INBOX_ROW.gap,
      marginHorizontal: INBOX_ROW.padding - rowInset,
      paddingHorizontal: rowInset,
      paddingVertical: 14,
      borderRadius: 12,
    },
    compactRow: {
      gap: COMPACT_INBOX_ROW.gap,
      marginHorizontal: COMPACT_INBOX_ROW.padding - rowInset,
    },
    rowSelected: { backgroundColor: native.fillPressed },
    rowPressed: { opacity: 0.55 },
    rowBody: { flex: 1, minWidth: 0, gap: 2 },
    // Where the date would leave the name no room, it wraps below it.
    rowTop: { flexDirection: "row", flexWrap: "wrap", alignItems: "flex-start", columnGap: 8 },
    // What doesn't fit beside the name wraps out of sight, instead of squeezing the name.
    titleRow: {
      flexGrow: 1,
      flexShrink: 1,
      minWidth: 0,
      flexDirection: "row",
      flexWrap: "wrap",
      alignItems: "flex-start",
      columnGap: 6,
      overflow: "hidden",
    },
    titleRowWrapped: { rowGap: 2, overflow: "visible" },
    rowMeta: {
      flexDirection: "row",
      alignItems: "center",
      gap: 7,
      minHeight: typeScale.cardTitle.lineHeight,
    },
    name: { ...typeScale.cardTitle, flexShrink: 1, color: native.label },
    tag: {
      flexGrow: 1,
      flexShrink: 1,
      flexBasis: 56,
      minWidth: 0,
      flexDirection: "row",
      alignItems: "flex-start",
      // Its label hangs down from it, so that the name alone sets the height of the row.
      height: 0,
    },
    tagBelow: { height: "auto" },
    tagLabel: {
      ...typeScale.caption,
      flexShrink: 1,
      fontWeight: fontWeight.medium,
      color: native.secondaryLabel,
      backgroundColor: native.quietFill,
      borderRadius: 999,
      overflow: "hidden",
      paddingHorizontal: 7,
      paddingVertical: 2,
    },
    time: { ...typeScale.caption, color: native.tertiaryLabel, fontVariant: ["tabular-nums"] },
    // As wide as its text: one that reads the other way still begins where the row's texts begin.
    preview: {
      ...typeScale.secondary,
      alignSelf: "flex-start",
      maxWidth: "100%",
      color: native.secondaryLabel,
    },
    unreadPreview: { color: native.label, fontWeight: fontWeight.semibold },
    // Made of its border, since forced colours take backgrounds away.
    unreadDot: {
      width: 8,
      height: 8,
      borderRadius: 4,
      borderWidth: 4,
      borderColor: mobileTokens().unread,
    },
  }) as const;

const tileStyles = () =>
  ({
    pinnedTiles: {
      flexDirection: "row",
      flexWrap: "wrap",
      paddingHorizontal: 8,
      paddingTop: 4,
      paddingBottom: 12,
    },
    pinnedSlot: { width: "33.33%" },
    pinnedTile: {
      alignItems: "center",
      gap: 4,
      paddingVertical: 8,
      paddingHorizontal: 4,
      borderRadius: 16,
    },
    // Covers the tile below it, whose name would show through.
    pinnedLifted: {
      backgroundColor: native.page,
      boxShadow: "0 2px 6px rgba(0, 0, 0, 0.22)",
    },
    pinnedName: {
      maxWidth: "100%",
      fontSize: 13,
      lineHeight: 17,
      fontWeight: fontWeight.medium,
      textAlign: "center",
      color: native.secondaryLabel,
    },
    pinnedUnread: { color: native.label, fontWeight: "700" },
  }) as const;

const headingStyles = () =>
  ({
    spaceHeading: {
      flexDirection: "row",
      alignItems: "center",
      paddingHorizontal: 16,
      paddingTop: 8,
    },
    headingPlace: { flex: 1, minWidth: 0 },
    spaceSelect: { minHeight: 44, justifyContent: "center" },
    spaceTitle: {
      alignSelf: "flex-start",
      maxWidth: "100%",
      color: native.label,
      fontSize: 14,
      lineHeight: 18,
      fontWeight: fontWeight.semibold,
    },
    // Its symbol ends where the times of the rows end.
    spaceActions: {
      width: 44,
      height: 44,
      marginEnd: -12,
      alignItems: "center",
      justifyContent: "center",
      borderRadius: 22,
    },
    sectionHeadingRow: { flexDirection: "row", alignItems: "center", paddingEnd: 16 },
    sectionToggle: {
      minHeight: 44,
      flexDirection: "row",
      alignItems: "center",
      gap: 6,
      paddingHorizontal: 16,
      paddingTop: 12,
      paddingBottom: 4,
    },
    // Level with the title, which stands low in its line.
    sectionActions: { top: 4 },
    sectionTitle: { ...typeScale.secondary, flexShrink: 1, color: native.secondaryLabel },
    sectionCount: {
      ...typeScale.caption,
      color: native.tertiaryLabel,
      fontVariant: ["tabular-nums"],
    },
    sectionHeading: {
      ...typeScale.secondary,
      color: native.secondaryLabel,
      paddingHorizontal: 16,
      paddingTop: 12,
      paddingBottom: 4,
    },
    activitySection: {
      marginBottom: 4,
      paddingBottom: 4,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: native.fillPressed,
    },
    activityGap: { marginTop: 16 },
  }) as const;
