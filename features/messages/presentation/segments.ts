/*
 * Sorts blocks by what knownKind tells of them: their width, their purpose and where they are
 * drawn. Segments gather what belongs in the text card, while visibility also counts what is drawn
 * below it.
 */
import type { MessageBlock } from "#contract/messages/blocks.ts";
import { knownKind } from "#shared/thread/known-kinds.ts";
import { isToolActivityBlock } from "#shared/thread/live-message.ts";
import { DISMISSED_CHOICE_ANSWER_ID } from "./choices.ts";

/** What bots and channels tell each other takes the whole width of the list. */
export const isCenteredAgentEvent = (blocks: readonly MessageBlock[]): boolean =>
  blocks.some((block) => knownKind(block)?.width === "list");

export const messageHasInlineControls = (blocks: readonly MessageBlock[]): boolean =>
  blocks.some((block) => knownKind(block)?.purpose === "request");

/** The blocks of a message that its text card draws. */
export interface MessagePresentationSegment {
  kind: "content";
  blocks: MessageBlock[];
}

function isDrawnElsewhere(block: MessageBlock): boolean {
  // A kind that isn't known has no place here, so its block stays in the content; isVisible takes
  // the same case as nowhere.
  const drawn = knownKind(block)?.drawn;
  return drawn === "below" || drawn === "nowhere" || isToolActivityBlock(block);
}

export function messagePresentationSegments(
  blocks: readonly MessageBlock[],
): MessagePresentationSegment[] {
  const content = blocks.filter((block) => !isDrawnElsewhere(block));
  return content.length > 0 ? [{ kind: "content", blocks: content }] : [];
}

function isVisible(block: MessageBlock): boolean {
  // The marker set by applyLocalChoiceDismissals hides the choice; a real answer leaves it
  // visible.
  const isDismissed = block.kind === "choice" && block.answerId === DISMISSED_CHOICE_ANSWER_ID;
  const drawn = knownKind(block)?.drawn ?? "nowhere";
  return drawn !== "nowhere" && !isDismissed && !isToolActivityBlock(block);
}

export const hasVisibleMessagePresentation = (blocks: readonly MessageBlock[]): boolean =>
  blocks.some(isVisible);
