/*
 * Checks which attachment texts are refused, and how the upload limit is read from the
 * environment.
 */
import { expect, test } from "vitest";
import { ATTACHMENT_MAX_BYTES } from "#contract/messages/attachments.ts";
import { decodeAttachmentBase64, uploadSizeFromEnv } from "./attachment-checks.ts";

test.each([
  ["QQ=", "valid base64"],
  ["A===", "valid base64"],
  ["QQ==QQ==", "valid base64"],
  [" ", "empty"],
  ["AAAAA", "exceeds the"],
  ["AAAAAAA=", "exceeds the"],
])("%j is no content", (text, message) => {
  // Three bytes fill four characters, so five are already too many; AAAAA gets the size error
  // although its length isn't valid base64 either.
  const limit = message === "exceeds the" ? 3 : undefined;
  expect(() => decodeAttachmentBase64(text, limit)).toThrow(message);
});

test("sound content is decoded", () => {
  expect([...decodeAttachmentBase64(" QUI= ")]).toEqual([65, 66]);
});

test("the operator's upload limit is a number of MiB", () => {
  expect(uploadSizeFromEnv({ MAX_UPLOAD_SIZE_MB: "25" })).toBe(25 * 1_048_576);
  expect(uploadSizeFromEnv({ MAX_UPLOAD_SIZE_MB: "  " })).toBe(ATTACHMENT_MAX_BYTES);
  // The last value is one more than the largest accepted number of MiB, 4294967295.
  for (const size of ["0", "-1", "1.5", "4294967296"]) {
    expect(() => uploadSizeFromEnv({ MAX_UPLOAD_SIZE_MB: size })).toThrow("MAX_UPLOAD_SIZE_MB");
  }
});
