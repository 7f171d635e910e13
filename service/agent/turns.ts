import { code, longText, markdownTour, table } from "./texts.ts";
import { ask, fail, say, think, type Turn, useTool, write } from "./steps.ts";

interface Trick {
  /** What the user writes for it. */
  word: string;
  shows: string;
  turn: (text: string) => Turn;
}

const tricks: Trick[] = [
  {
    word: "markdown",
    shows: "headings, lists, quotes, links and code",
    turn: () => say(markdownTour),
  },
  { word: "code", shows: "a piece of code", turn: () => say(code) },
  { word: "table", shows: "a wide table", turn: () => say(table) },
  { word: "long", shows: "a reply that takes a while", turn: () => say(longText) },
  {
    word: "search",
    shows: "steps with tools",
    *turn() {
      yield* write("Let me look that up.");
      yield* useTool("web_search", "Searching the web");
      yield* useTool("web_fetch", "Reading example.com");
      yield* useTool("web_fetch", "Reading example.org");
      yield* say(
        "Here is what I found: **three sources agree**, and one has a [picture](https://example.com/).",
      );
    },
  },
  {
    word: "ask",
    shows: "a question back to you",
    *turn() {
      const answer = yield ask({ text: "Which city shall I look at?", input: "text" });
      yield* say(`${answer} it is. The weather there is fine.`);
    },
  },
  {
    word: "approve",
    shows: "a tool that needs your approval",
    *turn() {
      const answer = yield ask({
        text: "Allow Send email?",
        approvalEffectId: "send-email",
        approval: { kind: "tool", tool: { name: "send_email" }, target: "ada@example.com" },
        actions: [
          { id: "allow", label: "Allow" },
          { id: "always", label: "Always allow" },
          { id: "deny", label: "Deny" },
        ],
      });
      yield* say(answer === "deny" ? "All right, I won't send it." : "Sent.");
    },
  },
  {
    word: "fail",
    shows: "a run that fails",
    *turn() {
      yield* useTool("web_search", "Searching the web");
      yield fail('429: {"error":{"message":"Daily limit"}}');
    },
  },
  { word: "silence", shows: "a run that ends without a word", turn: () => think() },
];

const help = [
  "Write one of these words and I'll show you:",
  "",
  ...tricks.map(({ word, shows }) => `- **${word}**: ${shows}`),
].join("\n");

const greetings = /^(hi|hey|hello|good (morning|evening))\b/i;

/** What a bot does about a message: the first word that it knows decides. */
export function* turnFor(text: string): Turn {
  yield* think();
  const known = tricks.find(({ word }) => new RegExp(`\\b${word}\\b`, "i").test(text));
  if (known) yield* known.turn(text);
  else if (/\bhelp\b/i.test(text)) yield* say(help);
  else if (greetings.test(text)) yield* say("Hi! Write **help** to see what I can do.");
  else yield* say(`You said: “${text}”. Write **help** to see what I can do.`);
}
