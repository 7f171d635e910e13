/*
 * Covers the rules for sending attachments at their edges: blank text, empty lists, a limit of
 * zero and media types that almost match.
 */
import { expect, test } from "vitest";
import {
  ATTACHMENT_MAX_BYTES,
  attachmentMaxBytes,
  attachmentSizeLabel,
  isAllowedAttachmentMimeType,
  validateThreadsSendInput,
} from "./attachments.ts";

test("a message needs text or an attachment", () => {
  // `trim` removes the no-break space as well, so this text counts as empty.
  expect(validateThreadsSendInput({ text: " \n\u00A0" })).toBe(false);
  expect(validateThreadsSendInput({ text: " a" })).toBe(true);
  expect(validateThreadsSendInput({ artifactIds: ["a"] })).toBe(true);
  expect(validateThreadsSendInput({ artifactIds: [] })).toBe(false);
});

test("the server's limit holds over the built-in one", () => {
  expect(attachmentMaxBytes()).toBe(ATTACHMENT_MAX_BYTES);
  expect(attachmentMaxBytes({})).toBe(ATTACHMENT_MAX_BYTES);
  // Zero is a limit like any other; only null or undefined gives way to the built-in one.
  expect(attachmentMaxBytes({ maxUploadSizeBytes: 0 })).toBe(0);
});

// The label isn't rounded, so only whole MiB, or simple fractions of one, read well.
test.each([
  [10_485_760, "10 MiB"],
  [1_000_000, "0.95367431640625 MiB"],
  [1, "9.5367431640625e-7 MiB"],
])("%d bytes are %s", (bytes, label) => {
  expect(attachmentSizeLabel(bytes)).toBe(label);
});

test("media types are compared as they stand", () => {
  expect(isAllowedAttachmentMimeType("audio/ogg")).toBe(true);
  expect(isAllowedAttachmentMimeType("IMAGE/PNG")).toBe(false);
  expect(isAllowedAttachmentMimeType("text/plain; charset=utf-8")).toBe(false);
});
