/**
 * Safari on iPhones and iPads passes over all that a page wants to say, without any event, until the
 * page has spoken in the course of a press. An empty text is enough.
 */
export const allowSpeech = (): void =>
  globalThis.speechSynthesis?.speak(new SpeechSynthesisUtterance(""));
