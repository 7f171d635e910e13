/*
 * Checks that a row keeps its key when a growing reply is replaced by its finished message. Each
 * test plays a series of threads through one `createRowKeys`, whose memory of earlier threads is
 * what is being tested.
 */
import { expect, test } from "vitest";
import { groupVoiceChats } from "#features/voice/voice-chats.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { createRowKeys } from "./row-keys.ts";
import { fromAda, fromUser } from "./rows.fixture.ts";

/** The keys of the rows after each change of the thread, newest first. */
function keysOf(...threads: LoadedMessage[][]) {
  const { follow, keyOf } = createRowKeys();
  return threads.map((messages) => {
    const items = groupVoiceChats(messages).toReversed();
    follow(items);
    return items.map(keyOf);
  });
}

const question = fromUser("question");
const live = fromAda("progress:run", { runId: "run" });
const first = fromAda("first", { runId: "run" });
const second = fromAda("second", { runId: "run" });

test("a finished message takes over the row of the reply that grew, each time", () => {
  const [growing, finished, again, both] = keysOf(
    [question, live],
    [question, first],
    [question, first, live],
    [question, first, second],
  );
  // The first finished message takes over "progress:run", and the reply's own id moves on to
  // "progress:run#1". The next live reply goes by that key, and `second` inherits it in turn.
  expect(growing).toEqual(["progress:run", "question"]);
  expect(finished).toEqual(growing);
  expect(again?.slice(1)).toEqual(growing);
  expect(new Set(again).size).toBe(3);
  expect(both).toEqual(again);
});

// Here `first` shares the run of the stopped reply but was already known, so it must keep its own
// key.
test("a reply that was stopped leaves the rows of earlier messages alone", () => {
  const [before, , after] = keysOf([question, first], [question, first, live], [question, first]);
  expect(after).toEqual(before);
});
