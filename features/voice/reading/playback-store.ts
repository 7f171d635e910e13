import { createStore } from "#shared/state/store.ts";

export interface Speaker {
  name: string;
  /** The bot's avatar value. The bar makes of it a color that can be read on the bar. */
  color: string | undefined;
}

export interface VoicePlaybackState {
  status: "idle" | "playing" | "paused";
  botId?: string | undefined;
  messageId?: string | undefined;
  /** Only a hosted voice can pause. */
  canPause: boolean;
  speaker?: Speaker | undefined;
}

export const IDLE_PLAYBACK: VoicePlaybackState = { status: "idle", canPause: false };

// The store lies apart from the reader, so that the root layout can follow it without loading that.
const store = createStore(IDLE_PLAYBACK);

export const getVoicePlaybackState = store.read;
export const subscribeVoicePlayback = store.subscribe;
/** For the reader alone. */
export const setPlayback = store.set;
