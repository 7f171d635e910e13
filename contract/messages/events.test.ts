/*
 * Checks when the event schema accepts a thinking marker, by laying small changes over one base
 * event, and what counts as such a marker at all.
 */
import { expect, test } from "vitest";
import { hasThinkingActivityMarker, ProductEventSchema } from "./events.ts";

const event = {
  id: "e",
  spaceId: "s",
  threadId: "t",
  botId: "b",
  seq: 0,
  type: "thread.meta",
  runId: "r",
  createdAt: "now",
};

// The strict rule binds only where a "thread.meta" payload has a `thinking` key: the same "yes"
// passes as "thread.progress", and `busy` passes even without a run id.
test.each([
  [{ payload: { activity: { thinking: true } } }, true],
  [{ payload: { activity: { thinking: true } }, runId: undefined }, false],
  [{ payload: { activity: { thinking: false, since: 3 } } }, false],
  [{ payload: { activity: { thinking: false }, text: "" } }, false],
  [{ payload: { activity: { thinking: "yes" } } }, false],
  [{ payload: { activity: { thinking: "yes" } }, type: "thread.progress" }, true],
  [{ payload: { activity: { busy: true }, text: "" }, runId: undefined }, true],
  [{ payload: { activity: null } }, true],
])("thinking is told strictly: %j", (change, valid) => {
  const issues = ProductEventSchema.safeParse({ ...event, ...change }).error?.issues ?? [];
  // A refused row gives exactly one issue, placed on the payload even when it is the run id that
  // is missing.
  expect(issues.map(({ message, path }) => [message, path])).toEqual(
    valid ? [] : [["Invalid run activity", ["payload"]]],
  );
});

test("a thinking marker counts whatever it says", () => {
  expect(hasThinkingActivityMarker({ activity: { thinking: null } })).toBe(true);
  expect(hasThinkingActivityMarker({ activity: "thinking" })).toBe(false);
  expect(hasThinkingActivityMarker({})).toBe(false);
});
