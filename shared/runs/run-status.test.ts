/*
 * Checks which moves between run statuses are legal, and how missing or unknown statuses and
 * triggers are treated.
 */
import { expect, test } from "vitest";
import {
  assertTransition,
  canTransition,
  isActive,
  isBackgroundRunTrigger,
  isConversationalRun,
  isTerminal,
  runReadsThreadHistory,
} from "./run-status.ts";

// Staying in a status is no move, and a misspelt status has none. "toString" is there because
// every plain object inherits that name: it must not pass for a status.
test.each([
  ["running", "leased", true],
  ["queued", "running", false],
  ["waiting_input", "running", false],
  ["waiting_takeover", "queued", true],
  ["failed", "queued", true],
  ["completed", "completed", false],
  ["runing", "queued", false],
  ["toString", "queued", false],
  ["running", "", false],
])("from %s to %s: %s", (from, to, isLegal) => {
  expect(canTransition(from, to)).toBe(isLegal);
});

test("an illegal move is refused", () => {
  expect(() => assertTransition("queued", "leased")).not.toThrow();
  expect(() => assertTransition("queued", "running")).toThrow(
    "Illegal run transition queued -> running",
  );
});

test("what isn't known counts as an ordinary run that is neither under way nor over", () => {
  expect([isActive("?"), isTerminal("?"), isBackgroundRunTrigger(null)]).toEqual([
    false,
    false,
    false,
  ]);
  // An unknown trigger is treated as conversation, so its run isn't hidden by mistake.
  expect([isConversationalRun(null), runReadsThreadHistory("?")]).toEqual([true, true]);
});
