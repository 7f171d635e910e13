/*
 * Compares each pair both ways round, because a field can be missing on either side; an inherited
 * `constructor` must not pass for a field.
 */
import { expect, test } from "vitest";
import { isSameData } from "./same-data.ts";

test.each([
  [{ a: [1, { b: "" }] }, { a: [1, { b: "" }] }, true],
  [{ a: [1, { b: "" }] }, { a: [1, { b: "x" }] }, false],
  [{}, { a: null }, true],
  [{}, { a: 0 }, false],
  [{}, { constructor: 0 }, false],
  [[1], [1, 2], false],
  [[], {}, false],
])("%j and %j", (one, other, isSame) => {
  expect(isSameData(one, other)).toBe(isSame);
  expect(isSameData(other, one)).toBe(isSame);
});
