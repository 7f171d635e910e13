/** The longest that a call goes on after a farewell. */
export const CALL_FAREWELL_TIMEOUT_MS = 20_000;

const MAX_WORDS = 8;

const filler = "thank you|for today|for now|alright|perfect|thanks|great|okay|cool|bye|ok";
const closing = [
  "that'll be all|that will be all|that's all for now|that's everything|that's all|that's it",
  "talk to you later|catch you later|talk later|goodbye|good bye|see you|see ya",
  "end the call|end call|hang up|i'm done|we're done|nothing else|bye",
].join("|");
const farewell = new RegExp(`^(?:(?:${filler}) )*(?:${closing})(?: (?:${filler}))*$`);

/** Whether the person says goodbye and nothing else. Only English is understood. */
export function isFarewell(text: string): boolean {
  const words = text
    .toLowerCase()
    .replace(/[‘’]/g, "'")
    .split(/[^a-z0-9']+/)
    .filter(Boolean);
  return words.length <= MAX_WORDS && farewell.test(words.join(" "));
}
