/*
 * Checks the layout of messages with a single block, as a triple of the column's width, its
 * maximum and whether the message fills it.
 */
import { expect, test } from "vitest";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import { messageRowLayout } from "./message-row-layout.ts";

// The last two cases both get a full column, but only the secret request also fills it.
test.each<[string, MessageBlock, unknown[]]>([
  ["a text", { kind: "text", text: "Hi" }, [undefined, "90%", false]],
  [
    "a request for a secret",
    { kind: "ask", text: "The code?", input: "secret" },
    ["100%", "100%", true],
  ],
  [
    "what bots tell each other",
    { kind: "handoff", fromBotId: "a", toBotId: "b", text: "" },
    ["100%", "100%", false],
  ],
])("%s has its width", (_name, block, expected) => {
  const { width, maxWidth, menuFullWidth } = messageRowLayout([block]);
  expect([width, maxWidth, menuFullWidth]).toEqual(expected);
});
