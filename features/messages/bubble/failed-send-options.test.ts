/*
 * Checks the status line, the buttons and the alert's message for the states of an unsent message.
 * Each row of the table gives the expected status, the entry, the gesture, the button texts in
 * order and the message, if there is one. Several entries come twice, since a tap and a long press
 * offer different buttons. The last test presses the buttons to see what reaches `onRetry`.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { holdUntilStored } from "#client/outbox/outbox.ts";
import type { UnsentSend } from "#client/outbox/unsent-send.ts";
import { t } from "#i18n/t.ts";
import { MODEL_REQUIRED_SEND_ERROR } from "#shared/runs/send-errors.ts";
import { type FailedSend, failedSendOptions, failedSendStatus } from "./failed-send-options.ts";

/**
 * All entries share this mock, but only the last test presses buttons, so the calls it counts are
 * its own.
 */
const onRetry = vi.fn<(entry: UnsentSend) => void>();

// oxlint-disable-next-line typescript/no-unsafe-type-assertion -- what an entry's state needs
const payload = { displayText: "hi", attachments: [] } as unknown as UnsentSend["payload"];
/**
 * The error repeats the missing file, and the rows expect the message to name it just once.
 */
const incomplete = { missing: ["a.txt (empty file)"], error: "a.txt (empty file)" };

/**
 * The change is spread over the defaults, and an explicit undefined wins too: the queued row drops
 * "No room" that way and expects no message.
 */
function failedSend(change: Partial<UnsentSend>, needsModel = true): FailedSend {
  // oxlint-disable-next-line typescript/no-unsafe-type-assertion -- what an entry's state needs
  const attempt = {
    payload,
    state: "failed",
    error: "No room",
    ...change,
  } as UnsentSend;
  return { attempt, needsModel, onRetry, onDelete: () => {} };
}

// The row for "unstored" builds an entry of its own with the same nonce, so the hold has to be
// found by nonce and not by object. That row expects Copy where a retry would otherwise be
// offered.
beforeEach(() => holdUntilStored(failedSend({ clientNonce: "unstored" }).attempt));

const images = { imageConfirmation: true, error: "No pictures" };

test.each<[string, FailedSend, "tap" | "long press", string[], string?]>([
  [
    "Not sent. No model",
    failedSend({ error: MODEL_REQUIRED_SEND_ERROR }),
    "long press",
    ["Add Model", "Delete", "Cancel"],
  ],
  [
    "Not sent. Tap to retry",
    failedSend({ error: MODEL_REQUIRED_SEND_ERROR }, false),
    "long press",
    ["Try Again", "Delete", "Cancel"],
  ],
  [
    "Not sent. Tap for options",
    failedSend(images),
    "tap",
    ["Send as file", "Try Again", "Cancel"],
    "No pictures\n\nThe bot can use the file but won't see the picture.",
  ],
  [
    "Not sent. Tap for options",
    failedSend(images),
    "long press",
    ["Send as file", "Delete", "Cancel"],
    "No pictures\n\nThe bot can use the file but won't see the picture.",
  ],
  [
    "Not sent. Tap for options",
    failedSend(incomplete),
    "tap",
    ["Send the rest", "Delete", "Cancel"],
    "a.txt (empty file)",
  ],
  [
    "Not sent. Tap for options",
    failedSend(incomplete),
    "long press",
    ["Copy", "Delete", "Cancel"],
    "a.txt (empty file)",
  ],
  [
    "Not sent",
    failedSend({ ...incomplete, payload: { ...payload, displayText: "" } }),
    "long press",
    ["Delete", "Cancel"],
    "a.txt (empty file)",
  ],
  [
    "Sending… Tap for options",
    { ...failedSend({ state: "queued", error: undefined }), isNextInLine: true },
    "tap",
    ["Copy", "Delete", "Cancel"],
  ],
  [
    "Not sent. Tap to retry",
    failedSend({ clientNonce: "unstored" }),
    "long press",
    ["Copy", "Delete", "Cancel"],
    "No room",
  ],
  [
    "Not sent",
    failedSend({ state: "refused" }),
    "long press",
    ["Copy", "Delete", "Cancel"],
    "No room",
  ],
])("%s", (status, send, gesture, texts, message) => {
  expect(failedSendStatus(send, t)).toBe(status);
  // A row without a fifth value passes undefined here, so it checks that there is no message.
  const options = failedSendOptions(send, gesture);
  expect(options.buttons.map(({ text }) => text)).toEqual(texts);
  expect(options.message).toBe(message);
});

test("pictures go as files only when that was chosen", () => {
  const { buttons } = failedSendOptions(failedSend(images), "tap");
  // Each button is pressed in turn: Send as file, Try Again, Cancel. The first two call `onRetry`,
  // with "file" and with no handling set, and Cancel adds no call.
  for (const { onPress } of buttons) onPress?.();
  expect(onRetry.mock.calls.map(([entry]) => entry.imageHandling)).toEqual(["file", undefined]);
});
