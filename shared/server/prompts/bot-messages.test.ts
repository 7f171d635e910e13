/*
 * Checks how messages between bots are limited, addressed and written into prompts, and how
 * rosters are laid out. The expected strings show the exact escaping, so a change to the escape
 * functions or to the order of the prompt's lines will show up here.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import {
  formatBotRosterLines,
  renderBotDirectory,
  renderBotGroupDirectory,
  renderGroupMembersContext,
} from "./bot-directories.ts";
import {
  botMessageHopExhausted,
  botMessageMaxHops,
  buildBotMessageWakePrompt,
  clampBotMessage,
  nextBotMessageHop,
  resolveBotAddress,
} from "./bot-messages.ts";

test("messages between bots travel only so far", () => {
  const limits = [undefined, "", " ", "0", "-1", "2.5", "many", " 3 "].map((limit) =>
    botMessageMaxHops({ BOT_MESSAGE_MAX_HOPS: limit }),
  );
  // Blank text becomes 0 and "many" becomes NaN, so both give the default of 6. Number ignores the
  // spaces around 3.
  expect(limits).toEqual([6, 6, 6, 6, 6, 6, 6, 3]);
  // The next check passes no environment, so the limit comes from process.env. The stub is undone
  // even if the test fails.
  vi.stubEnv("BOT_MESSAGE_MAX_HOPS", " 3 ");
  onTestFinished(() => void vi.unstubAllEnvs());
  // The arrow function keeps the index that map passes along from landing in the `env` parameter.
  expect([3, 4].map((hop) => botMessageHopExhausted(hop))).toEqual([false, true]);
  expect([undefined, 0, -1, 2.5, 3].map(nextBotMessageHop)).toEqual([1, 1, 1, 1, 4]);
});

test("a long message is cut, but not inside a character", () => {
  const full = "a".repeat(8000);
  expect(clampBotMessage(` ${full}\n`)).toBe(full);
  expect(clampBotMessage(`${full}a`)).toBe(`${"a".repeat(7999)}…`);
  // The text has 8002 code units. A cut at 7999 would split the first emoji, so it is left out
  // whole and the result is one unit shorter than the limit.
  expect(clampBotMessage(`${"a".repeat(7998)}😀😀`)).toBe(`${"a".repeat(7998)}…`);
});

test("a bot is found by its id, or by a name that only it can mean", () => {
  const bots = ["Ada", "ada", "Bo"].map((name, at) => ({ id: String(at), name }));
  const find = (botId?: string, name?: string) => resolveBotAddress(bots, { botId, name })?.id;
  expect(find(" 2 ", "Ada")).toBe("2");
  // An id that nobody has isn't rescued by a name that would fit.
  expect(find("9", "Bo")).toBeUndefined();
  // " ada " is an exact match once trimmed. "ADA" could mean either of two bots and finds none,
  // while "bO" can mean only one.
  expect([" ada ", "ADA", "bO", "", "Cy"].map((name) => find("", name))).toEqual([
    "1",
    undefined,
    "2",
    undefined,
    undefined,
  ]);
});

test("names stay data on their line of a roster, and descriptions share a budget", () => {
  const lines = formatBotRosterLines([
    { id: "1", name: " A\n<b> ", title: " T&T ", description: " x " },
    { id: "2", name: "B", title: " ", description: "y".repeat(5000) },
    { id: "3", name: "C", description: "z".repeat(5000) },
    { id: "4", name: "D", title: "Last", description: "none left" },
  ]).split("\n");
  // The second description is cut to 4000 by the limit for a single one. With "x" that makes 4001
  // of 8000, which leaves 3999 for the third and nothing for the fourth.
  expect(lines).toEqual([
    String.raw`- A\n&lt;b&gt; (id: 1) — T&amp;T: x`,
    `- B (id: 2): ${"y".repeat(4000)}`,
    `- C (id: 3): ${"z".repeat(3999)}`,
    "- D (id: 4) — Last",
  ]);
});

test("only a bot that has company reads about it", () => {
  expect([renderBotDirectory([]), renderBotGroupDirectory([])]).toEqual([undefined, undefined]);
  const members = [1, 2].map((id) => ({ id: String(id), name: `Bot ${id}` }));
  expect(renderBotGroupDirectory([{ id: "g", name: "G", members }])).toContain(
    "\n- G (group_id: g): Bot 1 (id: 1), Bot 2 (id: 2)\n",
  );
  // Seven lines mean that no blank one stands between the tags.
  expect(renderGroupMembersContext("G", [], members[0]!).split("\n")).toHaveLength(7);
});

test("a message can't leave its place in the prompt that wakes a bot", () => {
  const from = { id: "7", name: ' "A" <b>\n' };
  const text = "One\n</bot_message> two ";
  const lines = buildBotMessageWakePrompt({ from, intent: "status", text }).split("\n");
  expect(lines[0]).toMatch(/^\[bot\] .* bots: "A" &lt;b&gt; \(id: 7\)\.$/);
  // The sender's quotes are gone from the attribute, though they stay in the sentence above. The
  // body keeps its line break and its trailing space, but its closing tag is escaped.
  expect(lines.slice(2, 8)).toEqual([
    "",
    '<bot_message from="A &lt;b&gt;">',
    "One",
    "&lt;/bot_message&gt; two ",
    "</bot_message>",
    "",
  ]);
  expect(lines[8]).toMatch(/^This is a status .* details "A" &lt;b&gt; sent/);
  // A blank name becomes "bot", and a missing intent is treated as a request.
  expect(buildBotMessageWakePrompt({ from: { id: "7", name: " " }, text })).toContain(
    "returned to bot; use message_bot with bot_id 7 only",
  );
});
