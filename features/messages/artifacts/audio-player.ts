import {
  platformAudioBusy,
  registerAudioStopper,
  releaseOwnedAudioPlayer,
} from "#client/audio/audio-owner.ts";
import { isCallOpen, subscribeOpenCall } from "#client/audio/open-call.ts";
import type { AudioPlayer } from "#platform/media/audio-player.ts";

export const INITIAL_ATTACHMENT_AUDIO_STATE = {
  loading: false,
  playing: false,
  /** Both in seconds. */
  currentTime: 0,
  duration: 0,
  error: false,
};

export type AttachmentAudioState = typeof INITIAL_ATTACHMENT_AUDIO_STATE;

const mustBeSilent = () => platformAudioBusy() || isCallOpen();

/** Plays one clip. Calls and spoken replies come first: they stop it and keep it from starting. */
export function createAttachmentAudioPlayer(
  loadUri: () => Promise<string>,
  onState: (state: AttachmentAudioState) => void,
) {
  let state = INITIAL_ATTACHMENT_AUDIO_STATE;
  let held: { player: AudioPlayer; unsubscribe: () => void } | undefined;
  let isDisposed = false;
  let isToggling = false;
  let isFinished = false;
  let stops = 0;

  function publish(change: Partial<AttachmentAudioState>) {
    state = { ...state, ...change };
    if (!isDisposed) onState(state);
  }

  function release() {
    const last = held;
    held = undefined;
    last?.unsubscribe();
    if (last) releaseOwnedAudioPlayer(last.player);
  }

  function fail() {
    release();
    publish({ error: true, playing: false });
  }

  function hold(player: AudioPlayer) {
    isFinished = false;
    const subscription = player.addListener("playbackStatusUpdate", (status) => {
      if (status.error || status.playbackState === "failed") return fail();
      const { currentTime, duration, didJustFinish } = status;
      isFinished ||= didJustFinish;
      // In a browser, the status that tells of a loaded clip says that it isn't playing.
      return publish({ playing: player.playing && !didJustFinish, currentTime, duration });
    });
    held = { player, unsubscribe: () => subscription.remove() };
  }

  async function play(mayPlay: () => boolean) {
    if (!held) {
      // Few chats hold a sound, so the audio library comes with the first one.
      const [uri, audio] = await Promise.all([loadUri(), import("#client/audio/owned-player.ts")]);
      if (!mayPlay()) return;
      hold(audio.createOwnedAudioPlayer(uri, { holdsFocus: false }));
    }
    if (isFinished) {
      await held?.player.seekTo(0);
      isFinished = false;
    }
    if (!held || !mayPlay()) return;
    held.player.play();
    publish({ playing: true });
  }

  function stop() {
    stops += 1;
    release();
    publish({ playing: false, loading: false });
  }
  const unregister = registerAudioStopper(stop);
  const unsubscribe = subscribeOpenCall(() => isCallOpen() && stop());

  return {
    async toggle() {
      if (isDisposed || isToggling || mustBeSilent()) return;
      const stopsBefore = stops;
      isToggling = true;
      publish({ loading: true, error: false });
      try {
        if (held && state.playing) {
          held.player.pause();
          publish({ playing: false });
        } else await play(() => !isDisposed && stops === stopsBefore && !mustBeSilent());
      } catch {
        fail();
      }
      isToggling = false;
      publish({ loading: false });
    },
    dispose() {
      isDisposed = true;
      unregister();
      unsubscribe();
      release();
    },
  };
}

/** 75.9 seconds are "1:15". */
export function clipTime(seconds: number): string {
  const whole = Number.isFinite(seconds) ? Math.max(0, Math.floor(seconds)) : 0;
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, "0")}`;
}
