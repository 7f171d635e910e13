/*
 * Checks how changes of the hidden field become commands, and that one press of Backspace counts
 * once in whichever order its two events arrive. The first table runs the comparison and the
 * command builder together; the second replays events against a fresh field.
 */
import { expect, test, vi } from "vitest";
import { createFieldChanges } from "./field-changes.ts";
import { commandsForKeyboardChange, computerKeyboardChanges } from "./keyboard-commands.ts";

const text = (typed: string) => ({ type: "text", text: typed });
const enter = { type: "key", name: "Return" };

// The emoji is two UTF-16 units but one backspace, and a correction inside the word sends nothing.
test.for([
  ["a", "ab\r\nc\n", false, [text("b"), enter, text("c"), enter]],
  ["", "cd", true, [{ type: "char", text: "c", control: true }, text("d")]],
  ["", "\n\n", true, [{ ...enter, control: true }, enter]],
  ["a😀", "a", false, [{ type: "backspace", count: 1 }]],
  [
    "abc",
    "",
    true,
    [
      { type: "key", name: "Backspace", control: true },
      { type: "backspace", count: 2 },
    ],
  ],
  ["teh", "the", false, []],
] as const)("from %j to %j, with Ctrl %s", ([before, after, control, commands]) => {
  expect(commandsForKeyboardChange(computerKeyboardChanges(before, after), control)).toEqual(
    commands,
  );
});

test.for([
  ["key, change", ["key", ""], 1],
  ["change, key", ["", "key"], 1],
  ["key, change, and a key in the empty field", ["key", "", "key"], 2],
  ["change, key, and a key in the empty field", ["", "key", "key"], 2],
] as const)("each press of Backspace deletes once: %s", ([, events, count]) => {
  // Stops the clock, so the paired events lie 0 ms apart, within the echo window.
  vi.setSystemTime(0);
  const field = createFieldChanges();
  field.textChanged("a");
  const changes = events.map((event) =>
    event === "key" ? field.backspacePressed() : field.textChanged(event),
  );
  // Comes before the assertion, which throws on a mismatch and would leave the clock stopped.
  vi.useRealTimers();
  expect(changes.reduce((sum, { backspaces }) => sum + backspaces, 0)).toBe(count);
});
