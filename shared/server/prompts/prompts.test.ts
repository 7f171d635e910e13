/*
 * Covers the helpers that word or read prompts: routine blocks, instruction diffs, messaging input
 * and task titles. The two parsed blocks, one from a channel and one from another bot, are shared
 * by the messaging and the title tests, which only read them.
 */
import { expect, test } from "vitest";
import { MessageBlock } from "#contract/messages/blocks.ts";
import { instructionUpdateDiff } from "./instruction-diff.ts";
import {
  isMessagingChannelRun,
  parseMessagingCommand,
  sanitizeMessagingLabel,
} from "./messaging.ts";
import { inboundRoutineBlock, inboundRoutinePrompts } from "./routine-blocks.ts";
import {
  CONNECTORS_PROMPT_MARKER,
  DISMISSED_REQUEST_PROMPT,
  taskListTitle,
  type TitledTask,
} from "./task-title.ts";

test("routine blocks are found again at the start of a message, the longest first", () => {
  // Both routines have the same name, and the first block, line break included, is the beginning
  // of the second. Trying the short one first would find "Go" and then stop at "on".
  const routines = [
    { name: "A", prompt: " Go " },
    { name: "A", prompt: "Go\non" },
  ];
  const [short, long] = routines.map(inboundRoutineBlock);
  expect(short).toBe('Run routine "A":\nGo');
  // The last block has no line break after it, so it is not counted and "Go" appears once.
  expect(inboundRoutinePrompts(`${long}\n${short}\n${short}`, routines)).toEqual(["Go\non", "Go"]);
  expect(inboundRoutinePrompts(`Hi\n${short}\n`, routines)).toEqual([]);
});

test("changed instructions are shown line by line", () => {
  // An empty old text still gives a line with its mark.
  expect(instructionUpdateDiff("", "a\nb", "Changed")).toBe("Changed\n\n- \n+ a\n+ b");
});

const fromChannel = MessageBlock.parse({
  kind: "channel_message",
  channelId: "c",
  provider: "slack",
  fromAddress: "a",
  fromLabel: "Ada",
  text: "Hi",
});
const fromBot = MessageBlock.parse({
  kind: "bot_message_received",
  fromBotId: "b",
  fromBotName: "Bo",
  text: "Hi\nyou",
});

test("what comes over a messaging channel is read with care", () => {
  expect([" yes\n", "Leave", "Y", "no way"].map(parseMessagingCommand)).toEqual([
    "approve",
    "leave",
    null,
    null,
  ]);
  // Quotes, line breaks and brackets shrink to single spaces. "Ada admin " takes 10 characters,
  // which leaves room for 54 of the 70 letters.
  expect(sanitizeMessagingLabel(`"Ada"\r\n[admin] ${"a".repeat(70)}`)).toBe(
    "Ada admin ".padEnd(64, "a"),
  );
  expect(isMessagingChannelRun("messaging", [fromBot, fromChannel])).toBe(true);
  expect(isMessagingChannelRun("user", [fromChannel])).toBe(false);
  expect(isMessagingChannelRun("messaging")).toBe(false);
});

// The rows follow the order in which sources are tried: title, text blocks, a received bot
// message, the fixed phrase for other blocks, then the trigger. A blank title counts as none.
test.each<[Partial<TitledTask>, string]>([
  [{ title: ` ${"a".repeat(400)}`, sourceBlocks: [fromBot] }, "a".repeat(300)],
  [{ title: " ", sourceBlocks: [fromBot, { kind: "text", text: "a\n b" }] }, "a b"],
  [{ sourceBlocks: [fromBot] }, "来自 Bo：Hi you"],
  [{ sourceBlocks: [fromChannel] }, "发送了文件"],
  [{ trigger: "routine", routineName: "News" }, "例行任务：News"],
  [{ trigger: "routine" }, "后台任务"],
  [{ trigger: "skill" }, "学习技能"],
  [{ prompt: `Book\n${CONNECTORS_PROMPT_MARKER} Mail\nit` }, "Book it"],
  [{ prompt: DISMISSED_REQUEST_PROMPT }, "后台任务"],
  [{ prompt: "[bot] Hi" }, "后台任务"],
])("task %# has its title", (task, title) => {
  // The row is spread last, so it replaces only the defaults that it names.
  expect(taskListTitle({ trigger: "user", prompt: "Prompt", ...task })).toBe(title);
});
