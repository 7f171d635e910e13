// The audio elements of a page. Without a press, Safari plays a sound only on an element that has
// been played in the course of one before.

/** A call has its twenty waiting sounds ready, and plays a cue and a clip beside them. */
const MOST_AT_ONCE = 24;

const elements: HTMLAudioElement[] = [];
const freeElements = () => elements.filter((element) => !element.hasAttribute("src"));

/** Call in the course of a press. */
export function unlockElements(): void {
  while (elements.length < MOST_AT_ONCE) elements.push(new Audio());
  for (const element of freeElements()) {
    element.play().catch(() => {}); // it has nothing to play
    element.pause();
  }
}

/** It is taken as long as it has a source. */
export const freeElement = (): HTMLAudioElement => freeElements()[0] ?? new Audio();
