/*
 * Pins the exact wording that a model gets for attachments and for the blocks of past messages.
 */
import { expect, test } from "vitest";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import { blocksToAgentHistoryText, promptTextForAttachments } from "./history-text.ts";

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
  // The second answer matches no action, and only its secret input keeps it out of the text. The
  // steps have no conclusion, so they give an empty text, which is dropped and leaves no blank
  // line.
  const blocks: MessageBlock[] = [
    { ...ask, answer: "yes" },
    { ...ask, answer: "hunter2", input: "secret" },
    { kind: "steps", steps: [] },
    { kind: "computer", state: "ready", text: "Started" },
  ];
  expect(blocksToAgentHistoryText(blocks)).toBe("Sure?\nAnswer: Yes, please\nSure?\nStarted");
});
