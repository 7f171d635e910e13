/**
 * Finds the bot named in a sentence such as "switch me to Bob". An anchored pattern cuts out what
 * follows "to" or "with", whole names are compared first, and a single word may then match a first
 * name.
 */
interface NamedBot {
  id: string;
  name: string;
}

const leadIn = "(?:please|hey|okay|ok|so|can you|could you|would you)";
const verb = "(?:switch|swap|transfer|put me through|connect me|take me)";
const filler = "(?:me|us|over|back|the chat|this chat)";
const request = new RegExp(
  `^(?:${leadIn}[ ,]+)*${verb}(?:\\s+${filler})*\\s+(?:to|with)\\s+(.+)$`,
  "is",
);

const normalized = (text: string) =>
  text
    .toLowerCase()
    .replace(/[^\p{L}\p{N}\s]/gu, "")
    .replace(/\s+/g, " ")
    .trim();

/** The one bot to which the text asks to be taken. Nothing when two could be meant. */
export function findSwitchTarget<Bot extends NamedBot>(
  text: string,
  bots: readonly Bot[],
): Bot | undefined {
  const asked = request.exec(text.trim())?.[1];
  if (asked === undefined) return undefined;
  const full = normalized(asked);
  // "the dude please" yields itself, "dude please", "the dude" and "dude", barest last. Empty
  // strings go, or they would equal a name made only of symbols.
  const candidates = [full, full.replace(/ please$/, "")]
    .flatMap((each) => [each, each.replace(/^the /, "")])
    .filter(Boolean);
  for (const candidate of candidates) {
    const named = bots.filter((bot) => normalized(bot.name) === candidate);
    if (named.length > 0) return named.length === 1 ? named[0] : undefined;
  }
  // Undefined when only punctuation was asked for, and then it equals no name.
  const firstName = candidates.at(-1);
  const begun = bots.filter(({ name }) => normalized(name).split(" ", 1)[0] === firstName);
  return begun.length === 1 ? begun[0] : undefined;
}
