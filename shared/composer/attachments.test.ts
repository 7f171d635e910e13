import { expect, test } from "vitest";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import { decodeAttachmentBase64, uploadSizeFromEnv } from "./attachment-checks.ts";
import { attachmentExtensionForMimeType, inferAttachmentMimeType } from "./attachments.ts";
import { withSandboxedArtifactCsp } from "./artifact-preview.ts";
import { installUuidSource, newClientId } from "./client-id.ts";
import { blocksToAgentHistoryText, promptTextForAttachments } from "./history-text.ts";

test.each([
  ["notes.MD", undefined, "text/markdown"],
  ["notes.md", "text/plain", "text/markdown"],
  ["notes.md", "text/csv", "text/csv"],
  ["photo.heic", "image/heic", "application/octet-stream"],
  ["photo.png", "application/octet-stream", "image/png"],
  ["any", "audio/x-wav", "audio/wav"],
])("%s declared as %s is %s", (name, declared, type) => {
  expect(inferAttachmentMimeType(name, declared)).toBe(type);
});

test.each([
  ["image/jpeg", "A.JPEG", ".JPEG"],
  ["image/jpeg", "photo", ".jpg"],
  ["text/markdown", "", ".md"],
  ["text/html", "", ".html"],
  ["application/octet-stream", "file", ""],
  ["image/heic", "a.heic", ""],
])("a file of type %s named %j gets the ending %j", (type, name, ending) => {
  expect(attachmentExtensionForMimeType(type, name)).toBe(ending);
});

test.each([
  ["QQ=", "valid base64"],
  ["A===", "valid base64"],
  ["QQ==QQ==", "valid base64"],
  [" ", "empty"],
  ["AAAAA", "exceeds the"],
  ["AAAAAAA=", "exceeds the"],
])("%j is no content", (text, message) => {
  const limit = message === "exceeds the" ? 3 : undefined;
  expect(() => decodeAttachmentBase64(text, limit)).toThrow(message);
});

test("sound content is decoded", () => {
  expect([...decodeAttachmentBase64(" QUI= ")]).toEqual([65, 66]);
});

test("the operator's upload limit is a number of MiB", () => {
  expect(uploadSizeFromEnv({ MAX_UPLOAD_SIZE_MB: "25" })).toBe(25 * 1_048_576);
  expect(uploadSizeFromEnv({ MAX_UPLOAD_SIZE_MB: "  " })).toBe(10_485_760);
  for (const size of ["0", "-1", "1.5", "4294967296"]) {
    expect(() => uploadSizeFromEnv({ MAX_UPLOAD_SIZE_MB: size })).toThrow("MAX_UPLOAD_SIZE_MB");
  }
});

test("a model reads what a message holds, but never a secret", () => {
  const file = { name: 'a".pdf', mimeType: "application/pdf", size: 10 };
  expect(promptTextForAttachments(" ", [file])).toBe(
    'User attached file "a\\".pdf" (application/pdf, 10 bytes).',
  );
  expect(promptTextForAttachments("", [{ ...file, mimeType: "image/png" }])).toBe(
    "See attached files.",
  );
  const actions = [{ id: "yes", label: "Yes, please" }];
  const ask = { kind: "ask", text: "Sure?", status: "answered", actions } as const;
  const blocks: MessageBlock[] = [
    { ...ask, answer: "yes" },
    { ...ask, answer: "hunter2", input: "secret" },
    { kind: "steps", steps: [] },
    { kind: "computer", state: "ready", text: "Started" },
  ];
  expect(blocksToAgentHistoryText(blocks)).toBe("Sure?\nAnswer: Yes, please\nSure?\nStarted");
});

test("nothing stands before a preview's policy but its doctype", () => {
  const policy = /^\s*<!doctype html><meta http-equiv="Content-Security-Policy" [^>]*>/i;
  expect(withSandboxedArtifactCsp(" <!DocType HTML><p>")).toMatch(policy);
  expect(withSandboxedArtifactCsp("<script></script>")).toMatch(policy);
});

test("without a platform's own generator, ids still are UUIDs", () => {
  installUuidSource(() => {
    throw new Error("No source");
  });
  const uuid = /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/;
  expect(newClientId()).toMatch(uuid);
  expect(newClientId()).not.toBe(newClientId());
});
