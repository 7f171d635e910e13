/*
 * Checks which blocks reach the text card, when a message counts as visible, and how a choice
 * dismissed on this screen changes both the list and its visibility.
 */
import { expect, test } from "vitest";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import { applyLocalChoiceDismissals } from "./choices.ts";
import { hasVisibleMessagePresentation, messagePresentationSegments } from "./segments.ts";

const text: MessageBlock = { kind: "text", text: "Hi" };
const steps: MessageBlock = { kind: "steps", steps: [] };
const activity: MessageBlock = { kind: "progress", text: "Reading", activity: true };
const setup: MessageBlock = { kind: "import_setup", items: [] };
const computer: MessageBlock = { kind: "computer", state: "Needs you", text: "Look" };
/**
 * Checked with satisfies to keep the narrow type, so that an answerId can be added by spreading
 * below.
 */
const choice = { kind: "choice", question: "Which?", options: [] } satisfies MessageBlock;

test("steps, set-up and cards stay out of the text card", () => {
  const blocks = [text, choice, computer, steps, activity, setup];
  expect(messagePresentationSegments(blocks)).toEqual([{ kind: "content", blocks: [text] }]);
  // With nothing left to draw, the result is an empty list, not a segment without blocks.
  expect(messagePresentationSegments([steps, activity, setup])).toEqual([]);
});

test("a message shows as soon as one block of it does", () => {
  // oxlint-disable-next-line typescript/no-unsafe-type-assertion -- what a newer server may send
  const unknown = { kind: "hologram" } as unknown as MessageBlock;
  // A kind that isn't known counts as not visible, so it can't make a message show by itself.
  expect(hasVisibleMessagePresentation([steps, activity, setup, unknown])).toBe(false);
  expect(hasVisibleMessagePresentation([steps, choice])).toBe(true);
});

test("a choice put aside on this screen hides its message, and nothing else changes", () => {
  const answered: MessageBlock = { ...choice, answerId: "a" };
  const blocks = [choice, text];
  const dismissed = applyLocalChoiceDismissals(blocks, new Set(["Which?"]));
  expect(hasVisibleMessagePresentation(dismissed.slice(0, 1))).toBe(false);
  // Untouched blocks keep their identity, and so does the whole list when no question matches or
  // the choice already has an answer.
  expect(dismissed[1]).toBe(text);
  expect(applyLocalChoiceDismissals(blocks, new Set(["Other?"]))).toBe(blocks);
  const old = [answered];
  expect(applyLocalChoiceDismissals(old, new Set(["Which?"]))).toBe(old);
});
