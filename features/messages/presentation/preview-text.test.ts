/*
 * Checks that a bot's preview names its diagrams, even in an unclosed fence, and drops markup,
 * while a user's text stays as typed.
 */
import { expect, test } from "vitest";
import { previewMessageText } from "./preview-text.ts";

const drawing = "Look:\n```mermaid\ngraph LR\n  A --> B\n```\n**Done**";

test.each([
  ["bot", drawing, "Look: Diagram Done"],
  ["bot", "~~~mermaid\ngraph LR", "Diagram"],
  ["user", drawing, drawing],
] as const)("a reply to the %s's %j shows %j", (role, text, line) => {
  expect(previewMessageText({ role, blocks: [{ kind: "text", text }] }, (key) => key)).toBe(line);
});
