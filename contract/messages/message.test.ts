/*
 * Checks three rules about messages: which snapshots parse, where a quote is cut, and which
 * messages take reactions.
 */
import { expect, test } from "vitest";
import { ThreadSnapshotSchema } from "./message.ts";
import { canReactToThreadMessage } from "./reactable.ts";
import { truncateReplyQuote } from "./reply-quote.ts";

/**
 * The quote is longer than the 2000 characters at which quotes are cut, and the date is no date;
 * the snapshot schema accepts both.
 */
const message = {
  id: "m",
  threadId: "t",
  seq: 0,
  role: "bot",
  blocks: [{ kind: "text", text: "Hi" }],
  replyPreview: null,
  replyQuote: "a".repeat(5000),
  createdAt: "any text",
};
const snapshot = {
  threadId: "t",
  cursor: -1,
  messages: [message],
  olderCursor: null,
  run: null,
};

// Laying undefined over a field makes it count as missing: `run` and `olderCursor` may be null but
// not left out.
test.each([
  ["nothing missing", {}, true],
  ["a cursor before the first", { cursor: -2 }, false],
  ["no word on its run", { run: undefined }, false],
  ["no word on older messages", { olderCursor: undefined }, false],
  ["half a place in the thread", { messages: [{ ...message, seq: 1.5 }] }, false],
])("a snapshot with %s", (_, change, valid) => {
  expect(ThreadSnapshotSchema.safeParse({ ...snapshot, ...change }).success).toBe(valid);
});

test("a quote never ends in half a character", () => {
  const letters = "a".repeat(1999);
  // The emoji takes two UTF-16 units, so the cut at 2000 keeps its first half, which is then
  // removed, leaving 1999.
  expect(truncateReplyQuote(`${letters}😂`)).toBe(letters);
  expect(truncateReplyQuote(`${letters}bc`)).toBe(`${letters}b`);
  // A text under the limit loses a lone first half too, while the line break before it stays.
  expect(truncateReplyQuote("a\n\uD83D")).toBe("a\n");
  expect(truncateReplyQuote("😂")).toBe("😂");
});

test.each([
  ["m", "text", true],
  ["m", "channel_message", false],
  ["progress:live", "text", false],
  ["subagent:a", "subagent", false],
])("message %s with a %s block takes reactions: %s", (id, kind, takes) => {
  // The first block is plain text, so this shows that a single "channel_message" anywhere among
  // the blocks is enough to refuse.
  expect(canReactToThreadMessage({ id, blocks: [{ kind: "text" }, { kind }] })).toBe(takes);
});
