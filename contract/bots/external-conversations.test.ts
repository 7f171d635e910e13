/*
 * Checks the rules for policies on automated senders: a rollup needs its hours, and a record of
 * policies has trimmed, non-empty keys and a limited size.
 */
import { expect, test } from "vitest";
import {
  AutomatedSenderPoliciesSchema,
  AutomatedSenderPolicySchema,
} from "./external-conversations.ts";

const ignored = { name: "CI", mode: "ignore" };

test("updates that are taken together need a frequency", () => {
  const rollup = { name: "CI", mode: "rollup" };
  expect(AutomatedSenderPolicySchema.safeParse(rollup).error?.issues).toMatchObject([
    { path: ["rollupHours"], message: "Rollup policies require a frequency" },
  ]);
  expect(AutomatedSenderPolicySchema.safeParse({ ...rollup, rollupHours: 24 }).success).toBe(true);
});

test("policies are kept under trimmed ids, fifty at most", () => {
  expect(AutomatedSenderPoliciesSchema.parse({ " ci ": ignored })).toEqual({ ci: ignored });
  expect(AutomatedSenderPoliciesSchema.safeParse({ " ": ignored }).success).toBe(false);
  // One more than the limit, with each entry valid in itself, so the count is the only issue. It
  // concerns the whole record, hence the empty path.
  const many = Object.fromEntries(Array.from({ length: 51 }, (_, index) => [`s${index}`, ignored]));
  expect(AutomatedSenderPoliciesSchema.safeParse(many).error?.issues).toMatchObject([
    { path: [], message: "At most 50 automated sender policies are allowed" },
  ]);
});
