/*
 * Checks how the composer prepares what it sends: the type and ending of a file, the policy put
 * before a previewed page, and ids made without the platform's generator. The tables show which
 * source wins when a file's name and its declared type disagree.
 */
import { expect, test } from "vitest";
import { withSandboxedArtifactCsp } from "./artifact-preview.ts";
import {
  attachmentExtensionForMimeType,
  bareMimeType,
  inferAttachmentMimeType,
} from "./attachments.ts";
import { installUuidSource, newClientId } from "./client-id.ts";

// A declared type that is taken beats the ending, except that Markdown declared as plain text
// stays Markdown. A HEIC photo ends as plain bytes because neither its type nor its ending is
// known.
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

test("a type is known without what a server adds to it", () => {
  const types = ["text/markdown; charset=utf-8", "Text/Markdown ;charset=x", "text/markdown"];
  expect(new Set(types.map(bareMimeType))).toEqual(new Set(["text/markdown"]));
});

test("nothing stands before a preview's policy but its doctype", () => {
  const policy = /^\s*<!doctype html><meta http-equiv="Content-Security-Policy" [^>]*>/i;
  expect(withSandboxedArtifactCsp(" <!DocType HTML><p>")).toMatch(policy);
  expect(withSandboxedArtifactCsp("<script></script>")).toMatch(policy);
});

test("without a platform's own generator, ids still are UUIDs", () => {
  // The source stays installed for the rest of the module's life. Its error sends newClientId to
  // the random bytes.
  installUuidSource(() => {
    throw new Error("No source");
  });
  const uuid = /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/;
  expect(newClientId()).toMatch(uuid);
  expect(newClientId()).not.toBe(newClientId());
});
