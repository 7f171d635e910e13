import { createAudioPlayer } from "expo-audio";

/** What a sound file exports, or an address. */
export type AudioSource = number | string | null;

export interface PlayerStatus {
  playing: boolean;
  /** Both in seconds. */
  currentTime: number;
  duration: number;
  didJustFinish: boolean;
  playbackState?: string;
  error?: string | null;
}

export interface AudioPlayer {
  readonly playing: boolean;
  /** From 0 to 1. */
  volume: number;
  play(): void;
  pause(): void;
  seekTo(seconds: number): Promise<void>;
  release(): void;
  addListener(
    name: "playbackStatusUpdate",
    listener: (status: PlayerStatus) => void,
  ): { remove(): void };
}

export interface PlayerOptions {
  /**
   * Other apps' music stays paused until the player is released, so that it doesn't come back
   * between the sounds of a call. Otherwise it goes on after a pause and after the end.
   */
  holdsFocus?: boolean;
}

/** The caller releases the player. */
export const newAudioPlayer = (
  source: AudioSource,
  { holdsFocus = true }: PlayerOptions = {},
): AudioPlayer => createAudioPlayer(source, { keepAudioSessionActive: holdsFocus });
