/*
 * Checks that names unfit to be shown give way to labels in replies and events, and that the
 * stored names can be had back. The first tests follow a displayed record through a change of
 * language, a copy and a new record made from it. The others go through single procedures and
 * events, and ask that what needs no change comes back as the very same object.
 */
import { expect, test } from "vitest";
import type { ProductEvent } from "#contract/messages/events.ts";
import { displayIdentityEvent, displayIdentityResult } from "./display-identity.ts";
import type { IdentityLabels } from "./display-names.ts";
import { identitySource, identitySourceField, preserveIdentitySource } from "./identity-source.ts";

/**
 * Shaped like an identifier, this stands where a name is stored and must not reach the screen.
 */
const opaque = "0f3a1b2c-1111-2222-3333-444455556666";

const english: IdentityLabels = {
  bot: "Bot",
  group: "Group",
  space: "Space",
  chats: "Chats",
  routine: "Routine",
  member: "Member",
  subagent: "subagent",
  owner: "Owner",
};
/**
 * Differs in two labels, which is enough to tell the languages apart.
 */
const russian: IdentityLabels = { ...english, bot: "Бот", group: "Группа" };

const received = { kind: "bot_message_received", fromBotId: "b", fromBotName: opaque, text: "hi" };
const thread = {
  threadId: "t",
  groupName: null,
  members: [{ botId: "b", name: opaque }],
  messages: [
    { id: "1", blocks: [{ kind: "text", text: "x" }] },
    { id: "2", blocks: [received] },
  ],
};

test("names change with the language, and the server's own come back", () => {
  const inEnglish = displayIdentityResult(["threads", "get"], thread, english);
  // The copy already says "Bot". To become "Бот" it has to be rewritten from the stored name and
  // not from the text on display.
  const inRussian = displayIdentityResult(["threads", "get"], { ...inEnglish }, russian);
  expect(inEnglish.members[0]!.name).toBe("Bot");
  expect(inRussian.members[0]!.name).toBe("Бот");
  expect(inRussian.messages[1]!.blocks[0]).toMatchObject({ fromBotName: "Бот" });
  // `toBe` asks for the same object: a message without names must not be copied.
  expect(inRussian.messages[0]).toBe(thread.messages[0]);
  expect(inRussian.groupName).toBeNull();
  for (const displayed of [inEnglish, inRussian]) {
    // Compared as JSON, so the order of the fields counts too.
    expect(JSON.stringify(identitySource(displayed))).toBe(JSON.stringify(thread));
    // What is remembered must not show up as a further field.
    expect(Object.keys(displayed.members[0]!)).toEqual(["botId", "name"]);
    expect(JSON.stringify(displayed)).not.toContain(opaque);
  }
});

test("a copy remembers the stored name until the field is written anew", () => {
  const [bot] = displayIdentityResult(["bots", "list"], [{ name: opaque, pinned: false }], english);
  // Spreading takes the memory along, although `Object.keys` doesn't list it.
  const pinned = { ...bot, pinned: true };
  expect(identitySourceField(pinned, "name")).toBe(opaque);
  expect(identitySource(pinned)).toMatchObject({ name: opaque, pinned: true });
  // The copy still carries the memory of the old name, but a newly written one has to win over it.
  expect(identitySource({ ...pinned, name: "Ada" }).name).toBe("Ada");
});

test("a record made from a displayed one can take its stored names along", () => {
  const payload = displayIdentityResult(["bots", "get"], { name: opaque }, english);
  // `payload.name` is merely the text "Bot" by now. The last argument says which fields take their
  // stored text along from `payload`.
  const block = preserveIdentitySource(payload, { kind: "subagent", name: payload.name }, ["name"]);
  expect(identitySource(block)).toMatchObject({ kind: "subagent", name: opaque });
});

test("what has fit names comes back as the same record", () => {
  const result = {
    bots: [{ name: "Ada", title: "" }],
    groups: [],
    thread: { ...thread, members: [] },
  };
  // Keeps the one message without names. `result.thread` is a copy, so the `thread` shared by the
  // tests stays whole.
  result.thread.messages = result.thread.messages.slice(0, 1);
  expect(displayIdentityResult(["bootstrap"], result, english)).toBe(result);
  expect(displayIdentityResult(["some", "other"], thread, english)).toBe(thread);
  // A rewriter for a list leaves a value alone that isn't one.
  expect(displayIdentityResult(["bots", "list"], thread, english)).toBe(thread);
});

// Not every unfit name gets a label: the sender in a run becomes empty, and so does the title
// "--". A file keeps its title, since that isn't an identity, while a message found in a group
// takes the group's label. For a comment without a name, `authorBotId` decides between "Bot" and
// "Member".
test.each([
  ["bots/get", { name: "Ada", title: "--" }, { name: "Ada", title: "" }],
  ["runs/list", { runs: [{ groupName: null }] }, { runs: [{ groupName: null }] }],
  [
    "runs/list",
    { runs: [{ agentMessage: { fromBotName: opaque } }] },
    { runs: [{ agentMessage: { fromBotName: "" } }] },
  ],
  [
    "search/query",
    { hits: [{ kind: "file", groupId: "g", groupName: "", title: opaque }] },
    { hits: [{ kind: "file", groupId: "g", groupName: "Group", title: opaque }] },
  ],
  [
    "search/query",
    {
      hits: [
        { kind: "message", groupId: "g", title: "" },
        { kind: "routine", title: "" },
      ],
    },
    {
      hits: [
        { kind: "message", groupId: "g", title: "Group" },
        { kind: "routine", title: "Routine" },
      ],
    },
  ],
  [
    "tickets/comments",
    [
      { authorBotId: "b", authorName: null },
      { authorBotId: null, authorName: null },
    ],
    [
      { authorBotId: "b", authorName: "Bot" },
      { authorBotId: null, authorName: "Member" },
    ],
  ],
  ["computer/status", { busyBotName: opaque }, { busyBotName: "Bot" }],
])("the reply of %s", (procedure, result, displayed) => {
  expect(displayIdentityResult(procedure.split("/"), result, english)).toMatchObject(displayed);
});

const event = (type: ProductEvent["type"], payload: ProductEvent["payload"]): ProductEvent => ({
  id: "e",
  spaceId: "s",
  threadId: "t",
  botId: "b",
  seq: 1,
  createdAt: "2030-01-01T00:00:00.000Z",
  type,
  payload,
});

test("events show the names in their payload, and a block without its name gets the label", () => {
  // A name that isn't a text is replaced as well, and the payload needs no `blocks` for that.
  const subagent = event("thread.subagent", { agentId: "a", name: 7 });
  expect(displayIdentityEvent(subagent, english).payload).toMatchObject({ name: "subagent" });
  // In another type of event `name` isn't an identity, so the 7 stays, while the block inside is
  // still rewritten.
  const other = event("thread.message.created", { name: 7, blocks: [received] });
  expect(displayIdentityEvent(other, english).payload).toMatchObject({
    name: 7,
    blocks: [{ fromBotName: "Bot" }],
  });
  // The field is missing altogether here and has to be added.
  const nameless = event("thread.message.created", { blocks: [{ kind: "bot_message_sent" }] });
  expect(displayIdentityEvent(nameless, english).payload).toMatchObject({
    blocks: [{ toBotName: "Bot" }],
  });
});
