/*
 * Checks which messages `repliesSince` picks after a given id, using a short thread that mixes
 * bot, user and bot-to-bot messages.
 */
import { expect, test } from "vitest";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import { repliesSince } from "./reply-announcements.ts";

const toBea: MessageBlock = {
  kind: "bot_message_sent",
  toBotId: "bea",
  toBotName: "Bea",
  text: "Is Friday free?",
};
const messages = [
  { id: "0", role: "bot" as const, blocks: [] },
  { id: "1", role: "user" as const, blocks: [] },
  { id: "2", role: "bot" as const, blocks: [] },
  { id: "3", role: "bot" as const, blocks: [toBea] },
  { id: "4", role: "bot" as const, blocks: [] },
];

// After "0", message 1 is the user's and 3 only tells of a message to another bot, which leaves 2
// and 4.
test.each([
  ["0", ["2", "4"]],
  ["2", ["4"]],
  ["4", []],
  ["gone", []],
  [undefined, []],
])("after message %s come the replies %j", (id, replies) => {
  expect(repliesSince(messages, id).map((message) => message.id)).toEqual(replies);
});
