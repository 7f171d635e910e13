/*
 * Checks that the scheme decides whether an address opens, in either letter case.
 */
import { expect, test } from "vitest";
import { isOpenable } from "./openable.ts";

// The URL parser drops the leading space and the line break, so that row too is read as
// "javascript:".
test.each([
  ["https://example.com/a?b#c", true],
  ["HTTP://example.com", true],
  ["mailto:ada@example.com", true],
  ["tel:+31201234567", true],
  ["javascript:alert(1)", false],
  [" java\nscript:alert(1)", false],
  ["data:text/html,<script>alert(1)</script>", false],
  ["tovela://account", false],
  ["example.com", false],
  ["", false],
])("%j", (address, openable) => expect(isOpenable(address)).toBe(openable));
