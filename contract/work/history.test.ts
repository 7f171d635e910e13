/*
 * Pins how a search boundary is read: bare dates become midnight UTC, offsets are converted, and
 * times without a zone or impossible days give undefined.
 */
import { expect, test } from "vitest";
import { HistorySearchInputSchema } from "./history.ts";

test.each([
  ["2026-02-03", "2026-02-03T00:00:00.000Z"],
  ["2026-02-03T01:30:00+02:00", "2026-02-02T23:30:00.000Z"],
  ["2026-02-03T01:30:00Z", "2026-02-03T01:30:00.000Z"],
  ["2026-02-03T01:30:00", undefined],
  ["2026-02-30", undefined],
  ["yesterday", undefined],
])("before %s", (before, expected) => {
  expect(HistorySearchInputSchema.safeParse({ query: "q", before }).data?.before).toBe(expected);
});
