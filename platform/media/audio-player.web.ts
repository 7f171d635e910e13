import { createListeners } from "#shared/state/listeners.ts";
import { freeElement } from "./audio-elements.web.ts";
import type { AudioPlayer, AudioSource, PlayerOptions, PlayerStatus } from "./audio-player.ts";

export type * from "./audio-player.ts";

const reported = ["durationchange", "timeupdate", "play", "pause", "ended", "error"];

// The library's own player for browsers makes a new element for each sound, which Safari refuses.
export function newAudioPlayer(source: AudioSource, _options?: PlayerOptions): AudioPlayer {
  let element = freeElement();
  const reports = createListeners<[status: PlayerStatus]>();

  function report(error: string | null, didJustFinish = false) {
    const { paused, readyState, currentTime, duration } = element;
    const playing = !paused && readyState > HTMLMediaElement.HAVE_CURRENT_DATA;
    reports.notify({ playing, currentTime, duration, didJustFinish, error });
  }
  const onEvent = ({ type }: Event) =>
    report(element.error ? `Error ${element.error.code}` : null, type === "ended");
  for (const type of reported) element.addEventListener(type, onEvent);
  element.src = String(source ?? "");

  return {
    get playing() {
      return !element.paused;
    },
    get volume() {
      return element.volume;
    },
    set volume(volume) {
      element.volume = volume;
    },
    play() {
      element.play().catch((failure: DOMException) => {
        if (failure.name !== "AbortError") report(failure.name); // else it was paused or released
      });
    },
    pause: () => element.pause(),
    async seekTo(seconds) {
      element.currentTime = seconds;
    },
    addListener: (_name, listener) => ({ remove: reports.subscribe(listener) }),
    release() {
      for (const type of reported) element.removeEventListener(type, onEvent);
      element.pause();
      element.volume = 1;
      element.removeAttribute("src");
      element.load();
      element = new Audio(); // the other one may play the next sound, which a late call mustn't reach
    },
  };
}
