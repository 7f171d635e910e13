/*
 * Pins that named zones pass, while bare offsets, unknown names and the empty string fail without
 * throwing.
 */
import { expect, test } from "vitest";
import { isValidTimeZone } from "./time-zone.ts";

test.each([
  ["UTC", true],
  ["Europe/Berlin", true],
  ["+05:00", false],
  ["-03", false],
  ["Europe/Atlantis", false],
  ["", false],
])("%s", (name, valid) => {
  expect(isValidTimeZone(name)).toBe(valid);
});
