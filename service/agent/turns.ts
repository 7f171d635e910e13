/*
 * Decides what a bot does about a message by looking for known words in its text. refusalFor and
 * turnFor use the same lookup, so a trick's refusal and its turn answer to the same text. The
 * object of headings sets both the order of the help and the order of the search.
 */
import type { ThreadsSendInput } from "#contract/catalogue/send-input.ts";
import { say, think, type Turn } from "./steps.ts";
import type { Trick } from "./trick.ts";
import { files } from "./tricks/files.ts";
import { questions } from "./tricks/questions.ts";
import { secrets } from "./tricks/secrets.ts";
import { setup } from "./tricks/setup.ts";
import { teamwork } from "./tricks/teamwork.ts";
import { trouble } from "./tricks/trouble.ts";
import { writing } from "./tricks/writing.ts";
import type { Workplace } from "./workplace.ts";

const byHeading: Record<string, Trick[]> = {
  Writing: writing,
  Files: files,
  Questions: questions,
  Secrets: secrets,
  "Setting up": setup,
  Teamwork: teamwork,
  Trouble: trouble,
};

const help = [
  "Write one of these words and I'll show you:",
  ...Object.entries(byHeading).flatMap(([heading, tricks]) => [
    `### ${heading}`,
    tricks.map(({ word, shows }) => `- **${word}**: ${shows}`).join("\n"),
  ]),
].join("\n\n");

/**
 * The closing \b keeps longer words out: "hi there" is a greeting, "history" is not.
 */
const greetings = /^(hi|hey|hello|good (morning|evening))\b/i;

/** Of several known words, the one that stands first in the help decides. */
const trickFor = (text: string) =>
  Object.values(byHeading)
    .flat()
    .find(({ word }) => new RegExp(`\\b${word}\\b`, "i").test(text));

/** The error with which a message is turned down before any bot sees it. */
export const refusalFor = (message: ThreadsSendInput) =>
  trickFor(message.text ?? "")?.refusal?.(message);

/** What a bot does about a message. */
export function* turnFor(text: string, place: Workplace): Turn {
  yield* think();
  // Undefined also for a trick that has only a refusal. The text then falls through to the
  // branches below.
  const known = trickFor(text)?.turn;
  // With the m flag the line may stand anywhere in the text. `Run routine "Search news":` gives
  // Search news.
  const routine = /^Run routine "(.*)":$/m.exec(text)?.[1];
  // Comes before the known words, or a routine with "search" in its name or text would set off
  // that trick.
  if (routine) yield* say(`**${routine}** has run. Nothing needs you right now.`);
  else if (known) yield* known(place);
  else if (/\bhelp\b/i.test(text)) yield* say(help);
  else if (greetings.test(text)) yield* say("Hi! Write **help** to see what I can do.");
  else if (text === "") yield* say("I have your file. Write **help** to see what I can do.");
  else yield* say(`You said: “${text}”. Write **help** to see what I can do.`);
}
