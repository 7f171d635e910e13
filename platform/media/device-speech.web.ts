import type { DeviceSpeech } from "./device-speech.ts";

export type * from "./device-speech.ts";

// The library's own form for browsers waits for ever for a list of voices that stays empty, and
// takes stopped speech for a failure.
export const deviceSpeech: DeviceSpeech = {
  speak: (text, voice) =>
    new Promise((resolve, reject) => {
      // A browser's reasons are codes. Without a message, the caller's own text is shown.
      if (typeof speechSynthesis === "undefined") throw new Error("");
      const utterance = new SpeechSynthesisUtterance(text);
      const chosen = speechSynthesis.getVoices().find(({ voiceURI }) => voiceURI === voice);
      if (chosen) utterance.voice = chosen;
      utterance.addEventListener("end", () => resolve());
      utterance.addEventListener("error", ({ error }) => {
        if (error === "interrupted" || error === "canceled") resolve();
        else reject(new Error("", { cause: error }));
      });
      speechSynthesis.speak(utterance);
    }),
  stop: async () => globalThis.speechSynthesis?.cancel(),
  voices: async () =>
    (globalThis.speechSynthesis?.getVoices() ?? []).map((voice) => ({
      identifier: voice.voiceURI,
      name: voice.name,
      language: voice.lang,
      localService: voice.localService,
    })),
};
