import { describe, expect, test } from "vitest";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import { ToolCallRef } from "#contract/messages/tool-refs.ts";
import {
  endsSentence,
  liveMessageComposing,
  type LiveUpdate,
  liveToolUpdate,
  reduceLiveMessageBlocks,
} from "./live-message.ts";
import { isToolCallRef } from "./payload.ts";

const say = (delta: string): LiveUpdate => ({ type: "progress", payload: { delta } });
const whole = (text: string): LiveUpdate => ({ type: "progress", payload: { text } });
const reset = (delta: string): LiveUpdate => ({
  type: "progress",
  payload: { delta, reset: true },
});
const doing = (text: string, tool?: unknown): LiveUpdate => ({
  type: "progress",
  payload: { text, activity: true, tool },
});
const call = (name: string, ...actions: string[]): LiveUpdate => liveToolUpdate({ name, actions });

/** "text", [steps] or {line}, as short as it gets. */
function outline(blocks: MessageBlock[]) {
  return blocks.map((block) => {
    if (block.kind === "text") return block.text;
    if (block.kind === "steps") return block.steps.map(({ label, count }) => `${label} ${count}`);
    if (block.kind !== "progress") return block.kind;
    const { text, activity, pendingToolNames: waiting } = block;
    return { [activity ? "doing" : "writing"]: text, ...(waiting && { waiting }) };
  });
}

const fold = (updates: LiveUpdate[]) => updates.reduce<MessageBlock[]>(reduceLiveMessageBlocks, []);

describe("a running reply", () => {
  test.each<[string, LiveUpdate[], unknown[]]>([
    ["text waits for more", [say("All "), say("done.")], [{ writing: "All done." }]],
    [
      "a call in a sentence waits for its end",
      [say("I look"), call("web_search")],
      [{ writing: "I look", waiting: ["web_search"] }],
    ],
    [
      "and follows the sentence",
      [say("I look"), call("web_search"), say(" it up.")],
      ["I look it up.", ["Web search 1"]],
    ],
    [
      "a call after a sentence is a step at once",
      [say("I look."), call("web_search"), call("web_search"), call("read_file")],
      ["I look.", ["Web search 2", "Read file 1"]],
    ],
    [
      "of the whole reply only what is new follows",
      [say("One."), call("shell"), whole("One. Two")],
      ["One.", ["Shell 1"], { writing: " Two" }],
    ],
    [
      "a reset keeps the steps alone",
      [say("One."), call("shell"), say("Two"), call("read_file"), reset("New")],
      [["Shell 1", "Read file 1"], { writing: "New" }],
    ],
    ["an empty text ends the line", [whole("One"), whole("")], []],
    [
      "an activity line gives way to a call",
      [doing("Searching."), call("web_search")],
      [["Web search 1"]],
    ],
    [
      "an ellipsis ends no sentence",
      [doing("Searching…"), call("web_search")],
      [{ doing: "Searching…", waiting: ["web_search"] }],
    ],
    [
      "the reply starts anew after an activity line",
      [doing("Searching…"), call("web_search"), say("Hello")],
      [["Web search 1"], { writing: "Hello" }],
    ],
    [
      "an activity line is never cut",
      [say("A long beginning."), call("shell"), doing("Reading docs…")],
      ["A long beginning.", ["Shell 1"], { doing: "Reading docs…" }],
    ],
    [
      "an activity line doesn't swallow the reply before it",
      [say("Let me check:"), doing("Searching…"), whole("Let me check: yes")],
      ["Let me check:", { writing: " yes" }],
    ],
  ])("%s", (_name, updates, expected) => {
    expect(outline(fold(updates))).toEqual(expected);
  });

  test("one step keeps the first five actions of its calls", () => {
    const [steps] = fold([call("multi", "A", "B", "C"), call("multi", "C", "D", "E", "F")]);
    expect(steps).toMatchObject({
      steps: [{ count: 2, tool: { name: "multi", actions: ["A", "B", "C", "D", "E"] } }],
    });
  });

  test("a piece changes nothing but the last block", () => {
    const before = fold([say("One."), call("shell"), say("Two")]);
    const after = reduceLiveMessageBlocks(before, say(" three"));
    expect(after.slice(0, -1).every((block, index) => block === before[index])).toBe(true);
  });

  test("a folded reply is never changed in place", () => {
    const before = fold([say("I look"), call("multi", "A")]);
    const copy = structuredClone(before);
    reduceLiveMessageBlocks(before, call("multi", "B"));
    expect(before).toEqual(copy);
  });

  test("the bot composes only while nothing but its reply is under way", () => {
    const lines = [[say("Hi")], [say("  ")], [doing("Reading…")], [say("Hi"), call("shell")]];
    expect(lines.map((updates) => liveMessageComposing(fold(updates)))).toEqual([
      true,
      false,
      false,
      false,
    ]);
  });
});

test.each([
  ["It works.)", true],
  ["“Really?” \n", true],
  ["  ", true],
  ["Version 2", false],
  ["Here:", false],
  ["”)", false],
])("%j ends a sentence: %s", (text, expected) => {
  expect(endsSentence(text)).toBe(expected);
});

test("tools are told apart as the contract does", () => {
  const long = "x".repeat(201);
  const tools = [
    { name: "shell" },
    { name: "shell", actions: ["A"], detail: "ls" },
    { name: long },
    { name: "shell", actions: ["A", "B", "C", "D", "E", "F"] },
    { name: "shell", actions: "A" },
    { name: "shell", detail: long },
    { actions: [] },
    null,
    "shell",
  ];
  expect(tools.map(isToolCallRef)).toEqual(
    tools.map((tool) => ToolCallRef.safeParse(tool).success),
  );
});
