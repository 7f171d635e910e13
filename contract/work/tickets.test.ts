/*
 * Checks two rules over optional fields: a ticket is asked for by exactly one key, and renaming a
 * board needs something to change.
 */
import { expect, test } from "vitest";
import { RenameBoardInput } from "./boards.ts";
import { GetTicketInput } from "./tickets.ts";

test.each([
  [{}, false],
  [{ id: "1" }, true],
  [{ ref: "A-1" }, true],
  [{ id: "1", ref: "A-1" }, false],
])("a ticket asked for by %j", (input, accepted) => {
  expect(GetTicketInput.safeParse(input).success).toBe(accepted);
});

// " AB " passes although it has spaces around it, while a leading digit is refused.
test.each([
  [{}, "Provide a name or ticketPrefix"],
  [{ ticketPrefix: "1A" }, "Prefix must start with a letter and contain only letters and digits"],
  [{ ticketPrefix: " AB " }, undefined],
])("a board renamed to %j", (input, message) => {
  expect(RenameBoardInput.safeParse(input).error?.issues[0]?.message).toBe(message);
});
