/*
 * Checks which stretches of a mixed line the pattern takes together as one run of right-to-left
 * words.
 */
import { expect, test } from "vitest";
import { rightToLeftWords } from "./right-to-left.ts";

test.each([
  ["// סכום, מחיר. תל-אביב", ["סכום, מחיר. תל-אביב"]],
  ["# الخطوة 1: تحميل", ["الخطوة 1: تحميل"]],
  ["אב # גד; הו", ["אב", "גד", "הו"]],
  ["אב  גד 1 2 הו", ["אב", "גד", "הו"]],
])("%s", (code, words) => {
  expect(code.match(rightToLeftWords)).toEqual(words);
});
