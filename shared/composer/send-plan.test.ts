/*
 * Pins down the composer's text rules as tables of input and expected result: finding and
 * stripping mentions, planning a send, serializing a prompt, offering options, and picking the
 * bots that a group message or a hand-off is meant for. Small factories build the mention chips
 * with ids derived from their names, so an expected id can be read off the name.
 */
import { expect, test } from "vitest";
import { connectorMentionTargets, mentionConnectorsFrom } from "./connector-mentions.ts";
import { memberName, resolveGroupTargetBotIds } from "./group-targets.ts";
import { buildComposerMentionOptions } from "./mention-options.ts";
import {
  hasMentionToken,
  inferHandoffTargetBotId,
  inferHandoffTargetName,
  parseMentionNames,
  stripMentionToken,
} from "./mention-tokens.ts";
import type { ComposerMentionOption } from "./mentions.ts";
import { serializeComposerPrompt, truncateSlashDescription } from "./prompt.ts";
import { resolveComposerSendPlan } from "./send-plan.ts";

/**
 * Two chips made with the same name also share their id, which the tests below use to show that
 * duplicates collapse.
 */
const bot = (name: string): ComposerMentionOption => ({ kind: "bot", id: `id ${name}`, name });
const group = (name: string): ComposerMentionOption => ({ kind: "group", id: `id ${name}`, name });
const routine = (name: string): ComposerMentionOption => ({
  kind: "routine",
  id: `id ${name}`,
  name,
  botId: "b",
});

/**
 * The indentation and the double space show that cutting a mention leaves whitespace elsewhere as
 * it was.
 */
const code = "if (a) {\n    return  1;\n}";

test.each([
  ["Hi @Scout, and @Scouts", "Hi , and @Scouts"],
  ["ask @scout about it", "ask about it"],
  ["ask @Scout @Scout about it", "ask about it"],
  ["(@Scout) mail@Scout", "() mail@Scout"],
  [`@Scout ${code}`, code],
  [`${code}\n  @Scout then @Scout\nend`, `${code}\n  then\nend`],
])("removing Scout from %j leaves %j", (text, rest) => {
  expect(stripMentionToken(text, "Scout")).toBe(rest);
});

test("names with special characters are taken literally, in any script", () => {
  // Plus signs and parentheses have a meaning in regular expressions, so a name used unescaped
  // would fail here.
  expect(hasMentionToken("@C++ (new) go", "C++ (new)")).toBe(true);
  expect(hasMentionToken("@Анна!", "анна")).toBe(true);
  // The following Cyrillic letters must count as part of the word, which an ASCII-only word
  // boundary would miss.
  expect(hasMentionToken("@Аннасофия", "Анна")).toBe(false);
  // A blank name matches nothing, even where the text has an @ followed by a space.
  expect(hasMentionToken("@ nobody", " ")).toBe(false);
});

test("a plan says what is sent, run and opened", () => {
  const connector = { kind: "connector", name: "Mail", logo: null } as const;
  // The mix covers each way a chip can end: both groups and the routine leave the text, but only
  // the first group becomes the reroute target. The two Backup chips give one routine id.
  // "everyone" stays in the text without a payload entry, and the connector that still needs
  // authorization gets no entry either.
  const mentions: ComposerMentionOption[] = [
    group("Design"),
    group("Other"),
    routine("Backup"),
    routine("Backup"),
    bot("Scout"),
    { kind: "everyone", id: "everyone", name: "everyone" },
    { ...connector, id: "catalog:c:mail", authStatus: "needs_auth" },
    { ...connector, id: "1", connectionId: "1", authStatus: "connected" },
  ];
  const text = "@Design @Other review this, @Scout and run @Backup @everyone";
  expect(resolveComposerSendPlan({ text, mentions, hasAttachments: false })).toEqual({
    trimmed: "review this, @Scout and run @everyone",
    routineIds: ["id Backup"],
    rerouteGroupId: "id Design",
    rerouteGroupName: "Design",
    mentionPayload: [
      { kind: "bot", id: "id Scout" },
      { kind: "connector", id: "1" },
    ],
    shouldSend: true,
    shouldOpenGroup: true,
    shouldRunRoutines: true,
    isNoOp: false,
  });
  const empty = { text: "  ", mentions: [] };
  expect(resolveComposerSendPlan({ ...empty, hasAttachments: false }).isNoOp).toBe(true);
  // An attachment alone is enough to send, even when the text is blank.
  expect(resolveComposerSendPlan({ ...empty, hasAttachments: true }).shouldSend).toBe(true);
});

test.each<[string, ComposerMentionOption[], string]>([
  [
    "@Research Bot please run @Research",
    [bot("Research Bot"), routine("Research")],
    "@Research Bot please run",
  ],
  [
    "ask @Ada for @Ada and tell @Ada",
    [bot("Ada"), routine("Ada"), bot("Ada")],
    "ask @Ada for and tell @Ada",
  ],
])("of %j only the routine's name is cut out", (text, mentions, trimmed) => {
  const plan = resolveComposerSendPlan({ text, mentions, hasAttachments: false });
  // The array must match in length too, so the two Ada bots, which share an id, have to collapse
  // into one payload entry.
  expect(plan).toMatchObject({ trimmed, mentionPayload: [{ kind: "bot" }] });
});

test("chips that the draft doesn't name come first, a skill stands above all", () => {
  const chips = [bot("Scout"), bot("Writer")];
  // Writer is missing from the draft and is put in front; Scout is already named there and isn't
  // repeated.
  expect(serializeComposerPrompt("  hello @Scout ", null, chips)).toBe("@Writer hello @Scout");
  expect(serializeComposerPrompt("go", { name: "Plan" }, [])).toBe("/Plan\ngo");
  expect(serializeComposerPrompt(" ", { name: "Plan" }, [])).toBe("/Plan");
});

test("descriptions are cut between characters", () => {
  expect(truncateSlashDescription("a".repeat(72))).toBe("a".repeat(72));
  // Each emoji takes two UTF-16 units, so slicing the string itself could split one. 73 characters
  // exceed the limit of 72, which leaves 71 and the ellipsis.
  expect(truncateSlashDescription("😀".repeat(73))).toBe(`${"😀".repeat(71)}…`);
});

test("the composer offers what begins like the query", () => {
  // The current group is g1, so "Here" must not be offered. "Backup" and "backup" differ only in
  // case, which makes their subtitles need the bot's name.
  const source = {
    query: "",
    includeEveryone: true,
    currentGroupId: "g1",
    bots: [{ id: "b", name: "Ada", color: "#fff" }],
    groups: [
      { id: "g1", name: "Here" },
      { id: "g2", name: "There" },
    ],
    routines: ["Backup", "backup", "Sync"].map((name, index) => ({
      id: `r${index}`,
      name,
      crons: ["0 9 * * *"],
      botId: "b",
      botName: `Bot ${index}`,
    })),
    connectors: [],
  };
  const options = buildComposerMentionOptions(source);
  expect(options.map(({ name }) => name)).toEqual([
    "everyone",
    "Ada",
    "There",
    "Backup",
    "backup",
    "Sync",
  ]);
  // Picks the fourth and the sixth option, "Backup" and "Sync". Both have the same schedule, so
  // their subtitles differ only by the bot's name that the ambiguous one gets.
  const [, , , first, , last] = options;
  expect(first?.subtitle).toBe(`${last?.subtitle} (Bot 0)`);
  // The query is trimmed and compared without regard to case; it fits both backups, and the limit
  // keeps the first.
  expect(buildComposerMentionOptions({ ...source, query: " BA", limit: 1 })).toEqual([first]);
});

test("an app is offered once, connected or not", () => {
  const app = { connectorId: "c", connected: false, noAuth: false, logo: "logo" };
  const apps = ["Mail", "Chat", "Maps"].map((name) => ({ ...app, name, slug: name.toLowerCase() }));
  const connection = { id: "1", connectorId: "c", provider: "MAIL", displayName: "My mail" };
  // The first connection fits the Mail app by its provider, whatever the case; the second fits
  // Chat only by its display name. With its error status, Chat is offered as a catalogue entry to
  // authorize, whereas the targets list connection 2 and drop the catalogue entry for Chat.
  const connections = [
    { ...connection, status: "connected" as const },
    { ...connection, id: "2", displayName: "Chat", provider: "?", status: "error" as const },
  ];
  expect(mentionConnectorsFrom(connections, apps)).toMatchObject([
    { id: "1", name: "My mail", logo: "logo", authStatus: "connected" },
    { id: "catalog:c:chat", authStatus: "needs_auth" },
    { id: "catalog:c:maps", authStatus: "needs_auth" },
  ]);
  const targets = connectorMentionTargets(connections, apps).map(({ id }) => id);
  expect(targets).toEqual(["1", "2", "catalog:c:mail", "catalog:c:maps"]);
});

const members = ["Scout", "Research", "Research Bot"].map((name) => ({ id: name, name }));

test.each([
  ["hello", ["Scout"]],
  ["@everyone look", ["Scout", "Research", "Research Bot"]],
  ["@research bot, go", ["Research Bot"]],
  ["ask @Research and @scout", ["Scout", "Research"]],
])("%j in a group addresses %j", (text, ids) => {
  expect(resolveGroupTargetBotIds({ members, text })).toEqual(ids);
});

test("explicit mentions come first; an app's name means the app", () => {
  const text = "@Research @Research Bot";
  const explicitMentions = ["Research Bot", "nobody"];
  const appMentionNames = ["research"];
  const targets = { members, text, explicitMentions, appMentionNames };
  expect(resolveGroupTargetBotIds(targets)).toEqual(["Research Bot"]);
  expect(memberName([{ botId: "b", name: "Ada" }], "b")).toBe("Ada");
});

// The name comes back as it was written, without the @; matching it to a bot is a separate step.
test.each([
  ["hand off to @Writer", "Writer"],
  ["please hand it to writer now", "writer"],
  ["@scout take this", "scout"],
  ["hand me the file", undefined],
])("%j names %s", (text, name) => {
  expect(inferHandoffTargetName(text)).toBe(name);
});

test("a hand-off finds its bot", () => {
  const bots = ["Scout", "Writer"].map((name) => ({ id: name, name }));
  // The phrase "give it to writer" outranks the mention at the start, and the bot is found despite
  // the different case.
  expect(inferHandoffTargetBotId("@scout says: give it to writer", bots)).toBe("Writer");
  // Neither "into" nor "writers" may count by the "to" and "writer" inside them.
  expect(inferHandoffTargetBotId("into writers", bots)).toBeUndefined();
  // Names come back in lower case and once each. Unlike in the stripping cases above, an @ inside
  // a word counts here.
  expect(parseMentionNames("@Ada, @ada and x@b-1")).toEqual(["ada", "b-1"]);
});
