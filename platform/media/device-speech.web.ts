import { splitLong } from "#shared/voice/utterances.ts";
import type { DeviceSpeech } from "./device-speech.ts";

export type * from "./device-speech.ts";

/** Desktop Chrome's own voices, which need the network, fall silent after some 14 seconds. */
const MAX_REMOTE_MS = 9000;
const LETTER_MS = 75;
/** A digit is a word, and so is many a character of these scripts. */
const WORD_MS = 300;
const words = /[\p{N}\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/gu;

const CHECK_MS = 500;
/** Far longer than any voice takes. */
const longestMs = (text: string) => 15_000 + 3 * usualMs(text);

interface Speaker {
  voice: SpeechSynthesisVoice | undefined;
  language: string | undefined;
}

let speaking: AbortController | undefined;

// The library's own form for browsers waits for ever for a list of voices that stays empty, and
// takes stopped speech for a failure.
export const deviceSpeech: DeviceSpeech = {
  async speak(text, identifier, language) {
    // A browser's reasons are codes. Without a message, the caller's own text is shown.
    if (typeof speechSynthesis === "undefined") throw new Error("");
    speaking = new AbortController();
    const { signal } = speaking;
    const voices = speechSynthesis.getVoices();
    const voice = voices.find(({ voiceURI }) => voiceURI === identifier);
    // Without a chosen one, the browser takes any.
    const candidates = voice ? [voice] : voices;
    const isLocal = candidates.length > 0 && candidates.every(({ localService }) => localService);
    for (const piece of isLocal ? [text] : shortPieces(text)) {
      if (!signal.aborted) await say(piece, { voice, language }, signal);
    }
  },
  async stop() {
    speaking?.abort();
    globalThis.speechSynthesis?.cancel();
  },
  voices: async () =>
    (globalThis.speechSynthesis?.getVoices() ?? []).map((voice) => ({
      identifier: voice.voiceURI,
      name: voice.name,
      language: voice.lang,
      localService: voice.localService,
    })),
};

function usualMs(text: string) {
  const count = text.match(words)?.length ?? 0;
  return count * WORD_MS + (text.length - count) * LETTER_MS;
}

const shortPieces = (text: string) =>
  splitLong(text, Math.ceil((text.length * MAX_REMOTE_MS) / usualMs(text)));

/**
 * Also ends when the engine has fallen silent without a word, or is stuck. One that has never begun
 * has said nothing: Safari passes over a text for which there was no press.
 */
async function say(text: string, { voice, language }: Speaker, signal: AbortSignal) {
  const utterance = new SpeechSynthesisUtterance(text);
  if (voice) utterance.voice = voice;
  if (language) utterance.lang = language;
  const latestEnd = Date.now() + longestMs(text);
  let check: ReturnType<typeof setInterval> | undefined;
  let hasBegun = false;
  await new Promise<void>((resolve, reject) => {
    signal.addEventListener("abort", () => resolve());
    utterance.addEventListener("start", () => (hasBegun = true));
    utterance.addEventListener("end", () => resolve());
    utterance.addEventListener("error", ({ error }) => {
      if (error === "interrupted" || error === "canceled") resolve();
      else reject(new Error("", { cause: error }));
    });
    speechSynthesis.speak(utterance);
    check = setInterval(() => {
      const isBusy = speechSynthesis.speaking || speechSynthesis.pending;
      if (isBusy && Date.now() < latestEnd) return;
      if (isBusy) speechSynthesis.cancel(); // the next text would wait behind this one
      if (hasBegun) resolve();
      else reject(new Error(""));
    }, CHECK_MS);
  }).finally(() => clearInterval(check));
}
