import { spokenMemory } from "#shared/voice/echo.ts";
import { speakable } from "#shared/voice/speakable.ts";
import type { Words } from "./hearing.ts";

/** So long after its last word, a microphone may still bring what the bot has said. */
const ECHO_TAIL_MS = 1000;
/** Shorter than the memory of what was said, and than many a reply. */
const REMINDER_MS = 10_000;

function rememberAnew(text: string) {
  spokenMemory.clear();
  spokenMemory.remember(text);
}

/** The bot's voice, as far as the call's own microphone hears it. */
export function createOwnVoice() {
  let silentSince = -Infinity;
  let reminder: ReturnType<typeof setInterval> | undefined;

  return {
    begin(text: string) {
      clearInterval(reminder);
      const spoken = speakable(text);
      reminder = setInterval(rememberAnew, REMINDER_MS, spoken);
      spokenMemory.remember(spoken);
      silentSince = Infinity;
    },
    end() {
      clearInterval(reminder);
      silentSince = Date.now();
    },
    /** What begins once the bot is silent may repeat its words: that is how questions are answered. */
    isEcho: ({ text, since = Infinity }: Words) =>
      (since <= silentSince && spokenMemory.isEcho(text)) ||
      (since <= silentSince + ECHO_TAIL_MS && spokenMemory.endsWith(text)),
  };
}
