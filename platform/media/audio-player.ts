import { type AudioPlayer, type AudioSource, createAudioPlayer } from "expo-audio";

export type { AudioPlayer, AudioSource };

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
