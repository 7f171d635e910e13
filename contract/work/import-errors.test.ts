/*
 * Checks that a reason is found only under the error's data, and only when it is a known one.
 */
import { expect, test } from "vitest";
import { agentImportErrorReason } from "./import-errors.ts";

test.each([
  [{ data: { reason: "import_reused" } }, "import_reused"],
  [{ data: { reason: "other" } }, undefined],
  [{ data: null }, undefined],
  ["import_reused", undefined],
  [null, undefined],
])("%j", (error, reason) => {
  expect(agentImportErrorReason(error)).toBe(reason);
});
