import {
  type AudioPlayer,
  type AudioSource,
  newAudioPlayer,
  type PlayerOptions,
} from "#platform/media/audio-player.ts";
import { ownAudioPlayer } from "./audio-owner.ts";

/** End it with `releaseOwnedAudioPlayer`. */
export const createOwnedAudioPlayer = (source: AudioSource, options?: PlayerOptions): AudioPlayer =>
  ownAudioPlayer(newAudioPlayer(source, options));
