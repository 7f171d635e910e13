/*
 * Feeds parseRunDiagnostic with provider answers in several shapes, first for the fields it finds
 * and then for the dates on which a limit ends.
 */
import { expect, test } from "vitest";
import { parseRunDiagnostic } from "./run-diagnostic.ts";

/**
 * Passed in as the present, so that which dates count as past does not depend on the day of the
 * test run.
 */
const now = Date.UTC(2026, 0, 1);
/**
 * Builds text such as 429: {"error":{…}}. An empty status leaves bare JSON.
 */
const answer = (error: object, status = "429: ") => status + JSON.stringify({ error });

test.each([
  [
    "an answer of a provider",
    answer({ message: 'Slow "down" [now]' }),
    { status: "429", message: "Slow down now" },
  ],
  ["plain text", " It broke ", { message: "It broke" }],
  ["a status that is none", answer({ message: "No", code: 42 }, ""), { message: "No" }],
  [
    "a status as text",
    answer({ message: "No", code: "402" }, ""),
    { status: "402", message: "No" },
  ],
  ["JSON without fields", "500: []", { status: "500" }],
  [
    "a limit in the message",
    answer({ message: "Weekly limit" }),
    { status: "429", message: "Weekly limit", limit: "weekly" },
  ],
])("reads %s", (_, text, diagnostic) => {
  expect(parseRunDiagnostic(text, "en-US", now)).toEqual(diagnostic);
});

/** On the device's own calendar, whatever its zone. */
const march5 = new Date(2026, 2, 5, 12).toISOString();

test.each([
  [{ reset_at: march5 }, "Mar 5, 2026"],
  [{ metadata: { reset: march5 } }, "Mar 5, 2026"],
  [{ message: `Daily limit. Resets ${march5}.` }, "Mar 5, 2026"],
  [{ reset_at: "2025-12-31" }, undefined],
  [{ reset_at: "2026-04-31" }, undefined],
  [{ reset_at: "2026-13-01" }, undefined],
  [{ reset_at: "soon" }, undefined],
])("of %o the limit ends at %s", (error, date) => {
  const { resets } = parseRunDiagnostic(answer(error), "en-US", now);
  // The result also has a time of day. Keeping the first two parts turns "Mar 5, 2026, 12:00 PM"
  // into "Mar 5, 2026".
  expect(resets?.split(", ", 2).join(", ")).toBe(date);
});
