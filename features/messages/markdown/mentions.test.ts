/*
 * Pins how a bot's name in a message becomes a mention. withMentions writes links into a list of
 * markdown texts, and markdownMentionId reads the id back from a parsed link's address.
 * withBlockMentions takes a message's blocks, and with literal set it cuts a user's text into
 * parts.
 */
import { expect, test } from "vitest";
import { withBlockMentions } from "./block-mentions.ts";
import { markdownMentionId, withMentions } from "./mention-links.ts";
import { tree } from "./parse/nodes.ts";
import { markdown } from "./parse/parser.ts";

/**
 * The blanks around the name must not reach the link, and the slash in the id must be escaped
 * there.
 */
const ada = { id: "b/1", name: " Ada " };
const link = "[Ada](tovela-mention:b%2F1)";

// Only the first fitting name is linked, in its exact case. Where none fits, the mention goes in
// front, with a blank line before a heading, list or fence, which must begin its own line. Mention
// links already in the text fall back to plain names first, so the id b9 gives way to Ada's own.
test.each([
  ["Ask @Ada, or Ada later", `Ask @${link}, or Ada later`],
  ["Ada-like", `${link}-like`],
  ["Adam `Ada` ada", `${link} Adam \`Ada\` ada`],
  ["# Plan", `${link}\n\n# Plan`],
  ["2) two", `${link}\n\n2) two`],
  ["```\nAda", `${link}\n\n\`\`\`\nAda`],
  ["https://x.example/Ada and Ada", `https://x.example/Ada and ${link}`],
  [
    "<https://x.example/Ada> [Ada](https://x.example)",
    `${link} <https://x.example/Ada> [Ada](https://x.example)`,
  ],
  ["The hotel:Ada", `The hotel:${link}`],
  ["[Bob](TOVELA-mention:b2) and [Ada]( <tovela-mention:b9>)", `Bob and ${link}`],
])("a mention of Ada in %j", (text, expected) => {
  expect(withMentions([text], [ada])).toEqual([expected]);
});

test("each bot is mentioned once, in the first text that names it, never inside another's link", () => {
  const bots = [
    { id: "1", name: "a]b_c" },
    { id: "2", name: "b" },
    { id: "3", name: " " },
  ];
  // The b in the first text belongs to the other bot's name, so the second bot's only link waits
  // for the next text. The blank name adds nothing.
  const [first, second] = withMentions(["ask a\\]b\\_c", "then b and b"], bots);
  expect(first).toBe("ask [a\\]b\\_c](tovela-mention:1)");
  expect(second).toBe("then [b](tovela-mention:2) and b");
  expect(withMentions([], bots)).toEqual([]);
});

test("a name may hold what means something in a pattern", () => {
  const name = "Anna-Lena (+1) {x}/y";
  const text = `Ask @${name}`;
  const [block] = withBlockMentions([{ kind: "text", text }], [{ id: "b", name }], {
    literal: true,
  });
  expect(block?.mentionParts?.[1]).toEqual({ text: `@${name}`, kind: "bot", botId: "b" });
  expect(withMentions([text], [{ id: "b", name }])).toEqual([`Ask @[${name}](tovela-mention:b)`]);
});

test("the parser hands the id back as it was written", () => {
  const id = "Bot 1/ü";
  const [text = ""] = withMentions(["Hi Ada"], [{ id, name: "Ada" }]);
  const node = tree(markdown.parse(text, {}))[0]?.children[1];
  expect(markdownMentionId(node?.address ?? "")).toBe(id);
  expect(markdownMentionId("tovela-mention:")).toBeUndefined();
  // A lone % is no valid escape: it gives no id, and no error.
  expect(markdownMentionId("tovela-mention:%")).toBeUndefined();
});

test("in a bot's message only its prose is searched", () => {
  // Were the activity searched, its Ada would use up the one link.
  const blocks = [
    { kind: "progress", text: "Ada reads", activity: true },
    { kind: "progress", text: "Ask Ada" },
  ] as const;
  const texts = withBlockMentions(blocks, [ada]).map((block) => "text" in block && block.text);
  expect(texts).toEqual(["Ada reads", `Ask ${link}`]);
});

test("a user's text is cut at its mentions, the longest name first, and never inside an address", () => {
  const targets = [
    { id: "b1", name: "Ada" },
    { id: "b2", name: "Ada Long" },
    { id: "c1", name: "mail", kind: "connector" as const },
    { id: "b3", name: "Mail" },
    { id: "c2", name: "Notes", kind: "connector" as const, logo: "n.png" },
  ];
  const text = "@ada long, @Ada-x https://x.example/@Ada @MAIL @notes";
  const [block] = withBlockMentions([{ kind: "text", text }], targets, { literal: true });
  expect(block?.mentionParts).toEqual([
    { text: "@ada long", kind: "bot", botId: "b2" },
    { text: ", @Ada-x " },
    { text: "https://x.example/@Ada" },
    { text: " " },
    { text: "@MAIL", kind: "bot", botId: "b3" },
    { text: " " },
    { text: "@notes", kind: "connector", logo: "n.png" },
  ]);
  const plain = [{ kind: "text" as const, text: "hi" }];
  expect(withBlockMentions(plain, [targets[2]!], { literal: true })).toEqual(plain);
});
