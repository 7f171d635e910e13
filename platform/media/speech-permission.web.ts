import { unlockElements } from "./audio-elements.web.ts";

/**
 * Safari on iPhones and iPads passes over all that a page wants to say, without any event, until the
 * page has spoken in the course of a press. An empty text is enough.
 */
export function allowSpeech(): void {
  unlockElements();
  globalThis.speechSynthesis?.speak(new SpeechSynthesisUtterance(""));
}
