/*
 * Checks that references are trimmed and put in upper case, that numbers stop at 2,147,483,647,
 * and that an empty expected prefix is still compared, while undefined skips the comparison.
 */
import { expect, test } from "vitest";
import { parseTicketRef } from "./ticket-refs.ts";

test.each([
  [" ab1-12 ", undefined, { prefix: "AB1", number: 12 }],
  ["AB-2147483647", " ab ", { prefix: "AB", number: 2_147_483_647 }],
  ["AB-2147483648", undefined, null],
  ["AB-0", undefined, null],
  ["AB-01", undefined, null],
  ["1A-1", undefined, null],
  ["A_B-1", undefined, null],
  ["AB1", undefined, null],
  ["AB-1", "CD", null],
  ["AB-1", "", null],
])("%s with %s", (text, prefix, expected) => {
  expect(parseTicketRef(text, prefix)).toEqual(expected);
});
