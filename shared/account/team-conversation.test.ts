/*
 * Pins down how policies for automated senders are written and read back: the limits on rollup
 * hours, what a change of mode does to them, how a room's senders are merged, and that odd ids
 * work. The policies are plain values, so each test feeds one call's result to the next.
 */
import { expect, test } from "vitest";
import {
  roomAutomatedSenders,
  senderPolicy,
  withRollupHours,
  withSenderMode,
} from "./team-conversation.ts";

const builds = { id: "builds", name: "Builds" };

test.each([
  [0, 1],
  [2.5, 3],
  [721, 720],
  [NaN, 6],
  [Infinity, 6],
])("%d hours become %d", (hours, rollupHours) => {
  expect(withRollupHours({}, builds, hours)).toEqual({
    builds: { name: "Builds", mode: "rollup", rollupHours },
  });
});

test("only a rollup has hours: its own, or six", () => {
  const twelve = withRollupHours({}, builds, 12);
  expect(withSenderMode(twelve, builds, "rollup")).toEqual(twelve);
  expect(withSenderMode(twelve, builds, "user")["builds"]).toEqual({
    name: "Builds",
    mode: "user",
  });
  expect(withSenderMode({}, builds, "rollup")["builds"]?.rollupHours).toBe(6);
});

test("a room lists who posts under their present name, and who only has a policy", () => {
  const policies = {
    builds: { name: "Old name", mode: "user" },
    gone: { name: "alarms", mode: "action" },
  } as const;
  // The poster's present name replaces "Old name", and "alarms" comes before "Builds" because the
  // sorting goes by locale, not by character code.
  expect(roomAutomatedSenders(policies, [builds])).toEqual([
    { id: "gone", name: "alarms" },
    builds,
  ]);
});

test.each(["constructor", "__proto__"])("a sender called %s is one like any other", (id) => {
  const sender = { id, name: "Odd" };
  expect(senderPolicy({}, sender)).toEqual({ name: "Odd", mode: "ignore" });
  const policies = withSenderMode(withSenderMode({}, sender, "action"), builds, "user");
  expect(senderPolicy(policies, sender).mode).toBe("action");
  // With a plain assignment, "__proto__" wouldn't show up among the keys.
  expect(Object.keys(policies)).toEqual([id, "builds"]);
});
