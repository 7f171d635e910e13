/*
 * Compares encoded terminal frames byte by byte: type, four bytes of length, payload.
 */
import { expect, test } from "vitest";
import { encodeTerminalInput, encodeTerminalResize } from "./terminal-frames.ts";

// "é" is one character but two bytes in UTF-8, and the length counts bytes.
test.each([
  { text: "", bytes: [0, 0, 0, 0, 0] },
  { text: "é", bytes: [0, 0, 0, 0, 2, 0xc3, 0xa9] },
])("typing $text", ({ text, bytes }) => {
  expect([...encodeTerminalInput(text)]).toEqual(bytes);
});

// 0.4 rounds to 0 and is raised to 1; 2000 is cut to 1000, which is 3 * 256 + 232; NaN becomes 1.
test.each([
  { size: [80, 24], bytes: [1, 0, 0, 0, 4, 0, 80, 0, 24] },
  { size: [0.4, 2000], bytes: [1, 0, 0, 0, 4, 0, 1, 3, 232] },
  { size: [2.5, Number.NaN], bytes: [1, 0, 0, 0, 4, 0, 3, 0, 1] },
])("a window of $size", ({ size: [columns = 0, rows = 0], bytes }) => {
  expect([...encodeTerminalResize(columns, rows)]).toEqual(bytes);
});
