/*
 * Fills the two seconds before a call with a sound, if call sounds are on, and releases the player
 * whether the wait ends or is aborted.
 */
import { releaseOwnedAudioPlayer } from "#client/audio/audio-owner.ts";
import { createOwnedAudioPlayer } from "#client/audio/owned-player.ts";
import { setAudioMode } from "#platform/media/audio-mode.ts";
import { abortableDelay } from "#shared/net/cancellation.ts";
import { isOnOrUnreadable, loadCallSoundsEnabled } from "../preferences.ts";
import { preludeSound } from "../sounds/sound-files.ts";

const PRELUDE_MS = 2000;

/** The ringing before a realtime call. It takes as long when call sounds are off. */
export async function playPlatformCallPrelude(signal: AbortSignal): Promise<void> {
  const isAudible = await isOnOrUnreadable(loadCallSoundsEnabled);
  if (isAudible && !signal.aborted) await setAudioMode({ allowsRecording: false });
  // The signal is tested again because the call may have been given up while the audio mode was
  // being set.
  const player = isAudible && !signal.aborted ? createOwnedAudioPlayer(preludeSound) : undefined;
  try {
    player?.play();
    // This wait sets the length of the prelude, not the sound, so a silent one lasts equally long.
    await abortableDelay(PRELUDE_MS, signal);
  } finally {
    if (player) releaseOwnedAudioPlayer(player);
  }
}
