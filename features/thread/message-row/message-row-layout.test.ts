import { expect, test } from "vitest";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import { messageRowLayout } from "./message-row-layout.ts";

const text: MessageBlock = { kind: "text", text: "Hi" };
const secret: MessageBlock = { kind: "ask", text: "The code?", input: "secret" };
const event: MessageBlock = { kind: "handoff", fromBotId: "a", toBotId: "b", text: "" };

test.each<[string, MessageBlock, string | undefined, unknown[]]>([
  ["a text", text, undefined, [undefined, "90%", false, 360]],
  ["a text beside an avatar", text, "ada", [undefined, undefined, false, 360]],
  ["a request for a secret", secret, undefined, ["100%", "100%", true, 400]],
  ["what bots tell each other", event, undefined, ["100%", "100%", false, 400]],
])("%s has its width", (_name, block, activityBotId, expected) => {
  const layout = messageRowLayout([block], { activityBotId, inGroup: false, columnWidth: 440 });
  const { width, maxWidth, menuFullWidth, menuMaxWidth } = layout;
  expect([width, maxWidth, menuFullWidth, menuMaxWidth]).toEqual(expected);
});
