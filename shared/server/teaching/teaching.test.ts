/*
 * Checks the way from recorded events to a playbook and its prompt, and the helpers that prepare
 * keys, pointer positions and the time limit of a recording. The tests call the functions
 * directly, and small builders fill in the fields that a case doesn't care about.
 */
import { expect, test } from "vitest";
import type { TeachRecordingEvent } from "#contract/work/teach-recordings.ts";
import {
  buildPlaybookFromRecording,
  formatSkillRunPrompt,
  promptInvokesSkill,
} from "./playbook.ts";
import {
  computerInputForDomKey,
  mapTeachPointer,
  sanitizeTeachRecordingEvent,
  teachCaptureKey,
  teachRecordingTtlMs,
} from "./teach-input.ts";

const event = (kind: TeachRecordingEvent["kind"], fields = {}) => ({ at: "", kind, ...fields });
const keys = (text: string, fields = {}) =>
  text.split("").map((key) => event("key", { key, ...fields }));
const pointer = (type: string, x: number) => event("pointer", { type, x, y: 1 });

// A key event without a key leaves the typing open, so "!" still joins the text, while a snapshot
// closes it. Seven pixels between press and release make a click and eight a drag, and a release
// after typing has lost its press. The last row yields no steps, so the playbook's fallback
// appears.
test.each([
  [
    [...keys('h"i'), event("key"), ...keys("!"), event("key", { key: "Enter" })],
    ['Type "h\\"i!".', "Press key: Enter."],
  ],
  [
    [...keys("a"), ...keys("pw", { sensitive: true }), ...keys("b")],
    ['Type "a".', 'Type "[redacted input]".', 'Type "b".'],
  ],
  [
    [...keys("my API-key 1"), event("snapshot"), ...keys("c")],
    ['Type "[redacted input]".', 'Type "c".'],
  ],
  [
    [
      event("clipboard", { text: "a" }),
      event("clipboard"),
      event("clipboard", { text: "pw", sensitive: true }),
      event("clipboard", { text: "Token 1" }),
    ],
    ["Paste or type: a.", "Paste or type: [redacted input].", "Paste or type: [redacted input]."],
  ],
  [
    [
      pointer("down", 0),
      pointer("up", 7),
      pointer("down", 0),
      pointer("move", 8),
      ...keys("a"),
      pointer("up", 8),
    ],
    [
      "Click left button at (0, 1).",
      "Drag left button from (0, 1) to (8, 1).",
      'Type "a".',
      "Release left button at (8, 1).",
    ],
  ],
  [
    [pointer("move", 2), event("pointer"), pointer("dblclick", 3)],
    ["Move pointer to (2, 1).", "Click left button at (0, 0).", "dblclick left button at (3, 1)."],
  ],
  [
    [event("scroll", { x: 1 }), event("scroll", { type: "up", text: "1", x: 0, y: 2 })],
    ["Scroll down 3 times.", "Scroll up at (0, 2)."],
  ],
  [[event("snapshot")], ["Repeat the demonstrated workflow using the same navigation pattern."]],
])("recording %# becomes its steps", (events, steps) => {
  expect(buildPlaybookFromRecording("", events).steps).toEqual(steps);
});

test("a taught skill is run when someone asks for it, and not by its own prompt", () => {
  const playbook = buildPlaybookFromRecording(" Export ", keys("a"), [{ at: "", summary: "Done" }]);
  const prompt = formatSkillRunPrompt("c++ export", playbook, true);
  expect(prompt.split("\n").slice(0, 7)).toEqual([
    "Run taught skill: c++ export",
    "This is a safe test run. Do not send, spend, delete, or publish anything.",
    "When to use: Export",
    "Inputs: Export",
    "Steps:",
    '1. Type "a".',
    "How to check: The final screen should match: Done.",
  ]);
  // The second has a letter right after the name, the third no verb as a whole word, and the last
  // starts with the marker.
  const prompts = ["Run C++ Export now", "run c++ exporté", "rerun c++ export", prompt];
  expect(prompts.filter((text) => promptInvokesSkill(text, "C++ export "))).toEqual([
    "Run C++ Export now",
  ]);
});

test("keys reach the computer as text or by their X names, and secret ones are not stored", () => {
  // F5 is not among the known keys, and the emoji is two UTF-16 units long, so both give null and
  // drop out.
  const captured = ["A", "ArrowLeft", "F5", "😀"].flatMap((key) => teachCaptureKey(key) ?? []);
  expect(captured.map(computerInputForDomKey)).toEqual([
    { kind: "clipboard", text: "A" },
    { kind: "key", key: "Left" },
  ]);
  expect(teachCaptureKey("c", { ctrlKey: true })).toBeNull();
  const secret = event("key", { key: "p", text: "p", sensitive: true });
  // The strict comparison would also fail for a key or text that is present but undefined.
  expect(sanitizeTeachRecordingEvent(secret)).toStrictEqual(event("key", { sensitive: true }));
});

test.each([
  [10, 20, { x: 0, y: 0 }],
  [650, 220, { x: 640, y: 400 }],
  [1200, 420, { x: 1279, y: 799 }],
])("the point %i, %i of a wide viewer is the pixel %j", (x, y, pixel) => {
  // The screen is shown at scale 0.5, so 640 wide with bars of 320 left and right. For x = 650
  // that gives (640 - 320) / 0.5 = 640, and for x = 1200 the result 1740 is cut to 1279.
  const viewer = { left: 10, top: 20, width: 1280, height: 400 };
  expect(mapTeachPointer(x, y, viewer, { width: 1280, height: 800 })).toEqual(pixel);
});

test("a recording lasts at least a second", () => {
  // Values below 1000 and those that are no number give the default, and 1000 itself is accepted.
  const settings = ["999", "", "soon", "1000"].map((TEACH_RECORDING_TTL_MS) => ({
    TEACH_RECORDING_TTL_MS,
  }));
  expect(settings.map((env) => teachRecordingTtlMs(env))).toEqual([
    600_000, 600_000, 600_000, 1000,
  ]);
});
