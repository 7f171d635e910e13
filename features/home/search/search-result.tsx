/*
 * Draws one row of the search results as a button: an avatar or icon, the title beside the label
 * of its kind, and one line of preview. Everything it shows about the result comes from the
 * SearchRow, so chats of the inbox and hits of the server share one layout.
 */
import { useId } from "react";
import { Pressable, StyleSheet, Text, View } from "react-native";
import { pressShape } from "#platform/look/page-look.ts";
import { androidRipple, withAlpha } from "#ui/controls/press.ts";
import { type GlyphName, NativeSymbol } from "#ui/controls/symbol.tsx";
import { NameFirst } from "#ui/texts/name-first.tsx";
import { useMobileTokens, useThemedStyles } from "#ui/theme/appearance.ts";
import { CandidateAvatar } from "../group/candidate-avatar.tsx";
import { GroupAvatar } from "../rows/group-avatar.tsx";
import { createHomeStyles } from "../styles.ts";
import type { SearchRow } from "./search-rows.ts";

/**
 * Used for group, bot and icon alike, so that the titles line up whichever of them a row has.
 */
const AVATAR_SIZE = 54;

/**
 * Needed only for rows without a bot or group. A kind that isn't listed gets the search glyph
 * instead.
 */
const kindIcons: Partial<Record<string, GlyphName>> = {
  conversation: "chatbubbles-outline",
  message: "chatbubble-outline",
  file: "document-outline",
  link: "link-outline",
  routine: "time-outline",
};

export function SearchResult({ row, onPress }: { row: SearchRow; onPress: () => void }) {
  const home = useThemedStyles(createHomeStyles);
  const { foreground } = useMobileTokens();
  // `preview` is a getter that works out its text on every read, so it is read once here for both
  // the hint and the visible line.
  const { title, label, preview } = row;
  const previewId = useId();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label ? `${title}, ${label}` : title}
      // Several hits in one chat differ only in this. The second property is for browsers.
      accessibilityHint={preview}
      {...{ "aria-describedby": previewId }}
      onPress={onPress}
      android_ripple={androidRipple(withAlpha(foreground, 0.12))}
      style={[home.row, styles.row, pressShape]}
    >
      <ResultAvatar row={row} />
      <View style={home.rowBody}>
        <View style={styles.top}>
          <Text numberOfLines={1} style={home.name}>
            {title}
          </Text>
          <Text style={home.time}>{label}</Text>
        </View>
        <Text id={previewId} numberOfLines={1} style={home.preview}>
          <NameFirst name={row.chatName}>{preview}</NameFirst>
        </Text>
      </View>
    </Pressable>
  );
}

/**
 * The group wins where a row has both, as it does over the bot in mobileSearchDestination, so a
 * message in a group shows the group that it opens.
 */
function ResultAvatar({ row: { bot, group, kind } }: { row: SearchRow }) {
  const { accent, mutedForeground } = useMobileTokens();
  if (group) return <GroupAvatar members={group.members} size={AVATAR_SIZE} />;
  if (bot) return <CandidateAvatar bot={bot} size={AVATAR_SIZE} />;
  return (
    <View style={[styles.circle, { backgroundColor: accent }]}>
      <NativeSymbol
        android={kindIcons[kind] ?? "search-outline"}
        size={24}
        color={mutedForeground}
      />
    </View>
  );
}

/**
 * Applied after the shared home styles: the vertical padding of 10 here replaces the 14 of an
 * inbox row.
 */
const styles = StyleSheet.create({
  row: { paddingVertical: 10, outlineOffset: -2 },
  top: { flexDirection: "row", alignItems: "center", justifyContent: "space-between", gap: 8 },
  circle: {
    width: AVATAR_SIZE,
    height: AVATAR_SIZE,
    borderRadius: AVATAR_SIZE / 2,
    alignItems: "center",
    justifyContent: "center",
  },
});
