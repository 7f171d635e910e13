/*
 * Draws the bar that names the speaker and offers the controls of the reading. It follows the
 * playback store and keeps no state of its own: a press calls the reader, the reader changes the
 * store, and the store draws the bar anew. An idle state is drawn too, with the Stop button, so
 * whether the bar is shown is up to whoever mounts it.
 */
import { useSyncExternalStore } from "react";
import { Pressable, type StyleProp, StyleSheet, Text, View, type ViewStyle } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { pressShape } from "#platform/look/page-look.ts";
import { botNameColor } from "#shared/avatars/bot-colors.ts";
import { GlassSurface } from "#ui/controls/glass.tsx";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { getVoicePlaybackState, subscribeVoicePlayback } from "./playback-store.ts";
import { pauseVoicePlayback, resumeVoicePlayback, stopVoicePlayback } from "./reader.ts";

export interface PlayerBarProps {
  style?: StyleProp<ViewStyle>;
}

/** Says who is being read aloud, wherever the person is in the app. */
export function PlayerBar({ style }: PlayerBarProps) {
  const { t } = useI18n();
  const { foreground, glassFill, glassStroke } = useMobileTokens();
  const playback = useSyncExternalStore(subscribeVoicePlayback, getVoicePlaybackState);
  // The empty default is for a reading that has no bot. The reader then sets no speaker either, so
  // the name falls back to a general word and the color to the foreground.
  const { status, canPause, speaker, botId = "" } = playback;
  // The bar's fill is passed along because the color has to stand out against it.
  const color = speaker ? botNameColor(botId, speaker.color, glassFill) : foreground;
  return (
    <GlassSurface
      style={[styles.bar, style]}
      fallbackStyle={[styles.plain, { backgroundColor: glassFill, borderColor: glassStroke }]}
    >
      <NativeSymbol ios="waveform" android="pulse-outline" size={16} color={color} />
      <Text numberOfLines={1} style={[styles.name, { color }]}>
        {speaker?.name || t("Bot")}
      </Text>
      {status === "paused" ? (
        <BarButton label={t("Play")} icon="play" onPress={resumeVoicePlayback} />
      ) : canPause ? (
        <BarButton label={t("Pause")} icon="pause" onPress={pauseVoicePlayback} />
      ) : null}
      <BarButton label={t("Stop")} icon="stop" onPress={stopVoicePlayback} />
    </GlassSurface>
  );
}

interface BarButtonProps {
  label: string;
  icon: "play" | "pause" | "stop";
  onPress: () => void;
}

/** The circle is smaller than what takes the press. */
function BarButton({ label, icon, onPress }: BarButtonProps) {
  const { background, border } = useMobileTokens();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [styles.button, pressShape, pressed && styles.pressed]}
    >
      <View style={[styles.circle, { backgroundColor: background, borderColor: border }]}>
        <NativeSymbol ios={`${icon}.fill`} android={icon} size={14} />
      </View>
    </Pressable>
  );
}

/**
 * The button's padding makes a circle of 34 into a target of 34 + 2 × 5 = 44, and the negative
 * margin takes the same 5 back on each side. In the row it thus still counts as 34. Change margin
 * and padding together, and the radius of 22, which is half of 44, with them.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: "row",
    alignItems: "center",
    gap: 10,
    marginHorizontal: 14,
    paddingVertical: 10,
  },
  plain: { paddingHorizontal: 10, borderRadius: 18, borderWidth: 1 },
  name: { flex: 1, fontSize: 13, fontWeight: "600" },
  button: { margin: -5, padding: 5, borderRadius: 22 },
  pressed: { opacity: 0.6 },
  circle: {
    width: 34,
    height: 34,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 17,
    borderWidth: 1,
  },
});
