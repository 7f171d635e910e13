/*
 * Checks what a key does in the composer while the list of mentions is open, empty or composing.
 */
import { expect, test } from "vitest";
import { resolveMentionPickerKey } from "./mention-picker-keys.ts";

// With three options, down from 2 wraps to 0 and up from 0 wraps to 2. A stale highlight of 7 is
// clamped to 2.
test.each([
  [
    { key: "ArrowDown", highlightedIndex: 2 },
    { type: "move", index: 0 },
  ],
  [{ key: "ArrowUp" }, { type: "move", index: 2 }],
  [
    { key: "Enter", highlightedIndex: 7 },
    { type: "complete", index: 2 },
  ],
  [
    { key: "Tab", shiftKey: true },
    { type: "complete", index: 0 },
  ],
  [{ key: "Escape" }, { type: "dismiss" }],
  [{ key: "Enter", shiftKey: true }, { type: "none" }],
  [{ key: "Enter", metaKey: true }, { type: "send" }],
  [{ key: "Enter", metaKey: true, isComposing: true }, { type: "none" }],
  [{ key: "Enter", optionCount: 0 }, { type: "send" }],
  [{ key: "Enter", optionCount: 0, enterToSend: false }, { type: "none" }],
])("%j means %j", (press, action) => {
  // The row is spread last, so it overrides these defaults.
  expect(resolveMentionPickerKey({ optionCount: 3, highlightedIndex: 0, ...press })).toEqual(
    action,
  );
});
