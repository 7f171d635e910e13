import { type AudioPlayer, type AudioSource, createAudioPlayer } from "expo-audio";

export type { AudioPlayer, AudioSource };

/** Other sounds go on when this one ends. The caller releases the player. */
export const newAudioPlayer = (source: AudioSource): AudioPlayer =>
  createAudioPlayer(source, { keepAudioSessionActive: true });
