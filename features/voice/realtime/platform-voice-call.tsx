/*
 * Shows one realtime call in a modal, with its state, captions, and buttons to mute and hang up.
 * Mounting the modal starts the call and unmounting it closes the call, so the buttons that end it
 * just ask the caller to remove the modal. The session reports its phase and texts through
 * callbacks into React state, from which the status line, the clock and the captions are drawn.
 */
import { useEffect, useRef, useState } from "react";
import { Modal, ScrollView, type ScrollViewInstance, StyleSheet, Text, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { nativeVoiceAudio } from "#platform/media/voice-audio.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { useCloseOnLeave } from "#ui/hooks/leaving.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import { callBot } from "./call-bot.ts";
import type { PlatformCallState } from "./session.ts";

export interface PlatformVoiceCallProps {
  botId: string;
  name?: string | undefined;
  /** The caller then removes the modal, which ends the call. */
  onClose: () => void;
}

/** The screen of one realtime call. Its texts are those of managed deployments, and Chinese. */
export const PlatformVoiceCall = (props: PlatformVoiceCallProps) => (
  <CallModal key={props.botId} {...props} />
);

/**
 * The key given by the parent makes this a new component for another bot, so captions, mute and
 * phase don't carry over from one call to the next.
 */
function CallModal({ botId, name, onClose }: PlatformVoiceCallProps) {
  const { background, foreground } = useMobileTokens();
  const { top, bottom } = useSafeAreaInsets();
  const { state, captions, isMuted, toggleMute } = usePlatformCall(botId);
  // Also decides who takes the free height: the heading while captions are hidden, the list of
  // captions once they are shown.
  const [showsCaptions, setShowsCaptions] = useState(false);
  useCloseOnLeave(onClose);
  const title = name || "Bot";
  const button = { fill: false, prominence: "secondary" } as const;
  return (
    <Modal
      visible
      animationType="slide"
      presentationStyle="pageSheet"
      aria-label={title}
      onRequestClose={onClose}
    >
      <View
        style={[
          styles.page,
          { backgroundColor: background, paddingTop: top, paddingBottom: bottom },
        ]}
      >
        <View style={styles.column}>
          <View style={[styles.heading, !showsCaptions && styles.fill]}>
            <Text role="heading" numberOfLines={2} style={[styles.title, { color: foreground }]}>
              {title}
            </Text>
            <StatusLine state={state} />
          </View>
          {showsCaptions ? <Captions captions={captions} /> : null}
          <View style={styles.buttons}>
            <NativeActionButton
              {...button}
              label={isMuted ? "取消静音" : "静音"}
              disabled={state.phase !== "connected"}
              onPress={toggleMute}
            />
            <NativeActionButton
              {...button}
              label={showsCaptions ? "隐藏字幕" : "字幕"}
              onPress={() => setShowsCaptions(!showsCaptions)}
            />
            <NativeActionButton
              {...button}
              prominence="destructive"
              label={state.phase === "ended" ? "关闭" : "挂断"}
              onPress={onClose}
            />
          </View>
        </View>
      </View>
    </Modal>
  );
}

function usePlatformCall(botId: string) {
  // Passed as an initializer, so it is called when the state is created and not again on later
  // renders. `audio` thus stays the same, and the effect below doesn't start a second call because
  // of it.
  const [audio] = useState(nativeVoiceAudio);
  // Without native audio the call is over before it begins: the screen opens with the error, and
  // the effect starts nothing.
  const [state, setState] = useState<PlatformCallState>(
    audio ? { phase: "preparing" } : { phase: "ended", error: "请更新App后使用实时通话" },
  );
  const [captions, setCaptions] = useState<ReadonlyMap<string, string>>(new Map());
  const [isMuted, setMuted] = useState(false);
  const session = useRef<ReturnType<typeof callBot>>(undefined);

  useEffect(() => {
    if (!audio) return undefined;
    // Text for an item that is already there replaces it and keeps its place, since a Map holds to
    // the order of first insertion. The copy is needed because React would skip a render for the
    // same Map.
    const call = callBot(botId, audio, setState, ({ itemId, text }) =>
      setCaptions((last) => new Map(last).set(itemId, text)),
    );
    session.current = call;
    // Runs when the modal goes away, which is how hanging up reaches the session.
    return () => void call.close();
  }, [botId, audio]);

  function toggleMute() {
    // The session is told first, then the label follows. The button is disabled outside the
    // connected phase, so a press during the preparation changes neither.
    session.current?.mute(!isMuted);
    setMuted(!isMuted);
  }
  return { state, captions, isMuted, toggleMute };
}

function StatusLine({ state: { phase, error, startedAt } }: { state: PlatformCallState }) {
  const { mutedForeground, destructive } = useMobileTokens();
  const isConnected = phase === "connected" && startedAt !== undefined;
  // An error takes precedence over the phase, so a call that failed says why and not merely that
  // it has ended.
  const words = error ?? (phase === "ended" ? "通话已结束" : "正在连接…");
  return (
    // A screen reader that announced every second would talk over the call.
    <Text
      aria-live={isConnected ? "off" : "polite"}
      style={[styles.status, { color: error ? destructive : mutedForeground }]}
    >
      {isConnected ? <Clock startedAt={startedAt} /> : words}
    </Text>
  );
}

function Clock({ startedAt }: { startedAt: number }) {
  // Begins at the start time and not at the present, so the first thing shown is 0:00.
  const [now, setNow] = useState(startedAt);
  useEffect(() => {
    // The tick reads the clock instead of adding a second, so late or missed ticks don't make the
    // duration drift.
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, []);
  // 75,400 ms become 75 seconds and are shown as 1:15. The lower bound of zero covers a clock that
  // lies before the start time. Minutes are not carried into hours: 3600 seconds read 60:00.
  const seconds = Math.max(0, Math.floor((now - startedAt) / 1000));
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;
}

function Captions({ captions }: { captions: ReadonlyMap<string, string> }) {
  const { foreground } = useMobileTokens();
  // Lets the list scroll to its end whenever its content changes size, so the newest words stay in
  // view as a caption grows.
  const list = useRef<ScrollViewInstance>(null);
  return (
    <ScrollView
      ref={list}
      onContentSizeChange={() => list.current?.scrollToEnd()}
      style={styles.fill}
      contentContainerStyle={styles.captions}
    >
      {Array.from(captions, ([itemId, text]) => (
        <Text key={itemId} style={[typeScale.body, { color: foreground }]}>
          {text}
        </Text>
      ))}
    </ScrollView>
  );
}

/**
 * Digits of equal width keep the centered clock from shifting with each second.
 */
const styles = StyleSheet.create({
  page: { flex: 1, alignItems: "center" },
  column: { flex: 1, width: "100%", maxWidth: 560, padding: 24, gap: 24 },
  fill: { flex: 1 },
  heading: { alignItems: "center", justifyContent: "center", gap: 8, paddingTop: 24 },
  title: { ...typeScale.title, textAlign: "center" },
  status: { ...typeScale.body, textAlign: "center", fontVariant: ["tabular-nums"] },
  captions: { gap: 12 },
  buttons: {
    flexDirection: "row",
    flexWrap: "wrap",
    justifyContent: "center",
    gap: 12,
    paddingBottom: 16,
  },
});
