import { useSyncExternalStore } from "react";
import type { StyleProp, ViewStyle } from "react-native";
import { later } from "#ui/frame/later.tsx";
import { useCallBotId } from "./call/call-store.ts";
import { getVoicePlaybackState, subscribeVoicePlayback } from "./reading/playback-store.ts";

// The root layout mounts these two. Their code comes only when there is something to show.

const PlayerBar = later(async () => (await import("./reading/player-bar.tsx")).PlayerBar);
const RunningCall = later(async () => (await import("./call/running-call.tsx")).RunningCall);

/** A call waits for this: it must not open the microphone without a card that says so. */
export const preloadCallViews = () => Promise.all([RunningCall.preload(), PlayerBar.preload()]);

const isReading = () => getVoicePlaybackState().status !== "idle";

/** Takes room below the screens while a text is read aloud. */
export function VoicePlayerBar({ style }: { style?: StyleProp<ViewStyle> }) {
  const isShown = useSyncExternalStore(subscribeVoicePlayback, isReading);
  return isShown ? <PlayerBar style={style} /> : null;
}

/** Floats above the screens while a hands-free call runs. */
export const CallCard = () => (useCallBotId() === undefined ? null : <RunningCall />);
