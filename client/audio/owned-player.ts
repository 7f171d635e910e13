import {
  type AudioPlayer,
  type AudioSource,
  newAudioPlayer,
} from "#platform/media/audio-player.ts";
import { ownAudioPlayer } from "./audio-owner.ts";

/** End it with `releaseOwnedAudioPlayer`. */
export const createOwnedAudioPlayer = (source: AudioSource): AudioPlayer =>
  ownAudioPlayer(newAudioPlayer(source));
