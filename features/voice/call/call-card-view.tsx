/*
 * Draws the floating card of a running call: who is on it, its buttons, and a short transcript.
 * The card only reads the call snapshot it is given. Presses go to the call session, to the
 * settings or to the bot's chat, and a changed call comes back as new props. The card also reports
 * its measured height to call-room, which gives it its top position.
 */
import { router } from "expo-router";
import { type ComponentRef, useEffect, useEffectEvent, useRef } from "react";
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from "react-native";
import { BotAvatar } from "#features/avatars/bot-avatar.tsx";
import { useI18n } from "#i18n/t.ts";
import { drawAttention } from "#platform/input/draw-attention.ts";
import { textPressLook } from "#platform/look/page-look.ts";
import { speakable } from "#shared/voice/speakable.ts";
import { GlassIconButton, type GlassIconButtonProps, GlassSurface } from "#ui/controls/glass.tsx";
import { withAlpha } from "#ui/controls/press.ts";
import { setCallCardHeight, useCallCardTop } from "#ui/frame/call-room.ts";
import { openChat } from "#ui/frame/open-chat.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import { hangUp, toggleMute, toggleTranscript } from "./call-session.ts";
import type { CallSessionSnapshot } from "./call-store.ts";
import { Waveform } from "./waveform.tsx";

/**
 * The most exchanges that an open transcript shows at once.
 */
const TRANSCRIPT_LINES = 4;
/** In a lower window, such as a phone's on its side, all of them would lie over the whole screen. */
const ROOM_FOR_ALL = 480;

/**
 * The outer view spans the screen's width and is measured as a whole, so a transcript that opens
 * or grows makes onLayout report the new height. The initial belongs to the other party of the
 * call and is passed on to Parties unchanged.
 */
export function CallCardView({ call, initial }: { call: CallSessionSnapshot; initial: string }) {
  const { t } = useI18n();
  const { foreground, glassFill, glassStroke } = useMobileTokens();
  const top = useCallCardTop();
  // A removed view gets no more layout events, so the height has to be set back to 0 here, or
  // call-room would keep that of a card which is gone.
  useEffect(() => () => setCallCardHeight(0), []);
  const boxShadow = `0 4px 12px ${withAlpha(foreground, 0.18)}`;
  return (
    <View
      role="region"
      aria-label={t("Call")}
      onLayout={({ nativeEvent }) => setCallCardHeight(nativeEvent.layout.height)}
      style={[styles.place, { top }]}
    >
      <GlassSurface
        style={styles.card}
        fallbackStyle={[
          styles.plain,
          { backgroundColor: glassFill, borderColor: glassStroke, boxShadow },
        ]}
      >
        <Parties call={call} initial={initial} />
        <Controls call={call} />
        <Transcript call={call} />
      </GlassSurface>
    </View>
  );
}

/**
 * Shows the bot on the left and the person's initial on the right, with the waveform of the
 * current phase between them. The circle is hidden from screen readers, and the button's label
 * says in words that a call is on.
 */
function Parties({ call, initial }: { call: CallSessionSnapshot; initial: string }) {
  const { botId, botName: name, botColor, botAvatarSet, phase } = call;
  const { t } = useI18n();
  const { foreground, muted, mutedForeground } = useMobileTokens();
  const nameButton = useRef<ComponentRef<typeof View>>(null);
  const label = t("On a call with {name}", { name });
  // An effect event reads the current label and button without making them dependencies, so a new
  // name or language doesn't draw attention a second time.
  const tellOfCall = useEffectEvent(() => drawAttention(nameButton.current, label));
  // Runs once for each time the card appears. The ref is already set then, because React attaches
  // refs before it runs effects.
  useEffect(() => tellOfCall(), []);
  return (
    <View style={styles.parties}>
      <BotAvatar
        color={botColor}
        avatarSet={botAvatarSet}
        identity={botId}
        size={28}
        motion="live"
      />
      <Pressable
        ref={nameButton}
        accessibilityRole="button"
        accessibilityLabel={label}
        onPress={() => openChat({ botId, name })}
        style={styles.nameButton}
        {...textPressLook}
      >
        <Text numberOfLines={1} style={[styles.name, { color: foreground }]}>
          {name}
        </Text>
      </Pressable>
      <Waveform phase={phase} />
      <View aria-hidden style={[styles.initialCircle, { backgroundColor: muted }]}>
        <Text style={[styles.initial, { color: mutedForeground }]}>{initial}</Text>
      </View>
    </View>
  );
}

/**
 * Holds no state: mute and transcript are drawn from the snapshot, so a press shows only once the
 * session has changed the call. The microphone icon tells the present state, while its label tells
 * what a press will do: a muted call shows the crossed microphone, labelled "Unmute".
 */
function Controls({ call: { muted, transcriptOpen } }: { call: CallSessionSnapshot }) {
  const { t } = useI18n();
  const { destructiveFill, destructiveForeground, foreground, mutedForeground } = useMobileTokens();
  return (
    <View style={styles.controls}>
      <RoundButton
        accessibilityLabel={t("Settings")}
        ios="gearshape"
        android="settings-outline"
        onPress={() => router.navigate("/voice")}
      />
      <RoundButton
        accessibilityLabel={t("Transcript")}
        ios="captions.bubble"
        android="chatbox-ellipses-outline"
        selected={transcriptOpen}
        onPress={toggleTranscript}
      />
      <RoundButton
        accessibilityLabel={muted ? t("Unmute") : t("Mute")}
        ios={muted ? "mic.slash" : "mic"}
        android={muted ? "mic-off-outline" : "mic-outline"}
        color={muted ? mutedForeground : foreground}
        onPress={toggleMute}
      />
      <RoundButton
        accessibilityLabel={t("Hang up")}
        ios="phone.down.fill"
        android="call"
        turn="135deg"
        color={destructiveForeground}
        tint={destructiveFill}
        onPress={hangUp}
      />
    </View>
  );
}

/**
 * The order of the props matters. A button's own colour replaces the default that stands before
 * the spread, while size, icon size and fallback style come after it and are the same for the
 * whole row.
 */
function RoundButton(props: GlassIconButtonProps) {
  const { foreground, glassStroke } = useMobileTokens();
  // A tint fills the button and colours its border too, so hanging up has no outline of another
  // colour. Without one, only the usual glass border is set.
  const look = { borderColor: props.tint ?? glassStroke, backgroundColor: props.tint };
  return (
    <GlassIconButton
      color={foreground}
      {...props}
      size={44}
      iconSize={20}
      fallbackStyle={[styles.round, look]}
    />
  );
}

/** A failure shows also while the transcript is closed: else the call would just seem deaf. */
function Transcript({ call }: { call: CallSessionSnapshot }) {
  // Two parts may show: past exchanges, and one last line with either the caption or the words
  // being heard. The caption wins, gets up to four lines instead of one, and is announced as an
  // alert. An exchange whose text speakable empties is shown as it was written.
  const { transcriptOpen, exchanges, caption, heard, phase } = call;
  const { foreground, mutedForeground, border } = useMobileTokens();
  // The hook renders again when the window changes, so turning the phone switches between the two
  // limits.
  const isLow = useWindowDimensions().height < ROOM_FOR_ALL;
  // Of 10 exchanges, first is 6 and the last four show; in a low window it is 9 and only the
  // newest does. With fewer than the limit it stays at 0. The keys below add first to the index,
  // so a line keeps its key while the window slides on.
  const first = Math.max(0, exchanges.length - (isLow ? 1 : TRANSCRIPT_LINES));
  const lines = transcriptOpen ? exchanges.slice(first) : [];
  // While the bot thinks, what was heard is the last exchange already.
  const lastLine = caption || (transcriptOpen && phase !== "thinking" ? heard : "");
  // Returning nothing, rather than an empty view, spares the card a stray border and padding.
  if (lines.length === 0 && !lastLine) return null;
  return (
    <View style={[styles.transcript, { borderColor: border }]}>
      {lines.map(({ role, text }, index) => (
        <Text
          key={first + index}
          numberOfLines={1}
          style={[styles.line, { color: role === "bot" ? foreground : mutedForeground }]}
        >
          {speakable(text) || text}
        </Text>
      ))}
      {lastLine ? (
        <Text
          role={caption ? "alert" : undefined}
          numberOfLines={caption ? 4 : 1}
          style={[styles.line, { color: mutedForeground }]}
        >
          {lastLine}
        </Text>
      ) : null}
    </View>
  );
}

/**
 * The place covers the full width but the card at most 320, so "box-none" lets touches beside the
 * card reach the screen below. The name button is 44 high for the finger, and its margins of -8
 * above and below leave 28 in the row, the same as the avatar and the circle.
 */
const styles = StyleSheet.create({
  place: {
    position: "absolute",
    left: 0,
    right: 0,
    zIndex: 50,
    alignItems: "center",
    pointerEvents: "box-none",
  },
  card: { width: 320, maxWidth: "100%", padding: 12, gap: 12 },
  plain: { borderRadius: 18, borderWidth: StyleSheet.hairlineWidth },
  parties: { flexDirection: "row", alignItems: "center", gap: 10 },
  // The button is higher than its row.
  nameButton: {
    minWidth: 44,
    maxWidth: 110,
    height: 44,
    marginVertical: -8,
    justifyContent: "center",
  },
  name: { ...typeScale.cardTitle, writingDirection: "auto" },
  initialCircle: {
    width: 28,
    height: 28,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 14,
  },
  initial: { fontSize: 13, fontWeight: "600" },
  controls: { flexDirection: "row", justifyContent: "center", gap: 12 },
  round: { borderWidth: StyleSheet.hairlineWidth },
  transcript: { gap: 5, paddingTop: 10, borderTopWidth: StyleSheet.hairlineWidth },
  line: { ...typeScale.secondary, writingDirection: "auto" },
});
