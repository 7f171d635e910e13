import { expect, test } from "vitest";
import { repliesSince } from "./reply-announcements.ts";

const thread = ["bot", "user", "bot", "bot"] as const;
const messages = thread.map((role, index) => ({ id: String(index), role, blocks: [] }));

test.each([
  ["0", ["2", "3"]],
  ["2", ["3"]],
  ["3", []],
  ["gone", []],
  [undefined, []],
])("after message %s come the replies %j", (id, replies) => {
  expect(repliesSince(messages, id).map((message) => message.id)).toEqual(replies);
});
