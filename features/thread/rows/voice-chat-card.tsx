/*
 * Draws a voice call as a card that opens and closes. Closed, it shows a header with the length
 * and one line of summary; open, the Transcript takes the place of the summary. The only state is
 * whether it is open, and the rest is worked out from the call at each render. The length counts
 * minutes without hours, so 3725 seconds read 62:05.
 */
import { memo, useState } from "react";
import { Pressable, StyleSheet, Text, View } from "react-native";
import {
  callText,
  voiceChatDuration,
  type VoiceChatItem,
  voiceChatSummary,
} from "#features/voice/voice-chats.ts";
import { useI18n } from "#i18n/t.ts";
import { ariaState } from "#ui/controls/aria-state.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { type Colors, useThemedStyles } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import { selectableTextFromMarkdown } from "../selection/selectable-text.ts";

/** A whole call, with what was said in it. */
export const VoiceChatCard = memo(function VoiceChatCard({ group }: { group: VoiceChatItem }) {
  const styles = useThemedStyles(createStyles);
  const { t } = useI18n();
  // Kept by the card itself, so a card that is unmounted and mounted again starts closed.
  const [expanded, setExpanded] = useState(false);
  // Empty while open, which hides the summary line, since the transcript below already has the
  // words.
  const summary = expanded ? "" : voiceChatSummary(group);
  // Shared by the native accessibility state and the ARIA attributes, so that both report the same
  // thing.
  const state = { expanded };
  return (
    <View style={styles.card}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t(expanded ? "Hide transcript" : "Show transcript")}
        accessibilityState={state}
        {...ariaState("button", state)}
        onPress={() => setExpanded(!expanded)}
        style={styles.header}
      >
        <NativeSymbol android="pulse-outline" size={16} />
        <Text style={styles.title}>{t("Voice chat")}</Text>
        <Text style={styles.length}>{clockText(voiceChatDuration(group))}</Text>
        <View style={styles.chevron}>
          <NativeSymbol
            android={expanded ? "chevron-up" : "chevron-down"}
            size={16}
            color={styles.length.color}
          />
        </View>
      </Pressable>
      {summary ? (
        <Text numberOfLines={1} style={styles.summary}>
          {summary}
        </Text>
      ) : null}
      {expanded ? <Transcript group={group} /> : null}
    </View>
  );
});

/** Calls over an hour go on counting minutes. */
const clockText = (seconds: number) =>
  `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;

/**
 * Mounted only while the card is open, so a closed card does no work on the text.
 */
function Transcript({ group }: { group: VoiceChatItem }) {
  const styles = useThemedStyles(createStyles);
  // The marker is left out by identity, so group.marker has to be the very object that stands in
  // messages.
  const lines = group.messages
    .filter((message) => message !== group.marker)
    .map((message) => {
      const { id, role } = message;
      const said = callText(message);
      // What the user said is shown as it is. Other text is turned from Markdown into plain
      // selectable text first.
      return { id, role, text: role === "user" ? said : selectableTextFromMarkdown(said) };
    })
    .filter(({ text }) => text !== "");
  return (
    <View style={styles.transcript}>
      {lines.map(({ id, role, text }) => (
        <Text key={id} selectable style={role === "user" ? styles.own : styles.other}>
          {text}
        </Text>
      ))}
    </View>
  );
}

function createStyles(native: Colors) {
  const { foreground, mutedForeground } = native;
  // The card cuts off what overflows its round corners, so the header draws its outline 2 inside
  // its edge; outside, it would be clipped. The chevron's box grows over the free width and holds
  // its icon at the far end.
  return StyleSheet.create({
    card: {
      maxWidth: "88%",
      alignSelf: "flex-start",
      overflow: "hidden",
      borderRadius: 18,
      borderCurve: "continuous",
      backgroundColor: native.fill,
    },
    header: {
      minHeight: 40,
      flexDirection: "row",
      alignItems: "center",
      gap: 8,
      paddingHorizontal: 12,
      paddingVertical: 9,
      outlineOffset: -2,
    },
    title: { ...typeScale.cardTitle, color: foreground },
    length: { ...typeScale.caption, color: mutedForeground, fontVariant: ["tabular-nums"] },
    chevron: { flexGrow: 1, alignItems: "flex-end" },
    summary: {
      ...typeScale.secondary,
      color: mutedForeground,
      paddingHorizontal: 12,
      paddingBottom: 10,
    },
    transcript: { gap: 6, paddingHorizontal: 12, paddingBottom: 12 },
    own: { ...typeScale.secondary, alignSelf: "flex-end", color: mutedForeground },
    other: {
      ...typeScale.secondary,
      alignSelf: "flex-start",
      color: foreground,
      paddingHorizontal: 10,
      paddingVertical: 7,
      borderRadius: 12,
      backgroundColor: native.fillPressed,
    },
  });
}
