import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";

/** Stands for the answer of a choice that was put aside on this screen. */
export const DISMISSED_CHOICE_ANSWER_ID = "_dismissed";

/** The same list when nothing in it is dismissed, so that its row isn't drawn again. */
export function applyLocalChoiceDismissals(
  blocks: MessageBlock[],
  dismissedQuestions: ReadonlySet<string>,
): MessageBlock[] {
  const isDismissed = (block: MessageBlock) =>
    block.kind === "choice" && !block.answerId && dismissedQuestions.has(block.question);
  if (dismissedQuestions.size === 0 || !blocks.some(isDismissed)) return blocks;
  return blocks.map((block) =>
    isDismissed(block) ? { ...block, answerId: DISMISSED_CHOICE_ANSWER_ID } : block,
  );
}

/** Once answered, a choice shows its answer alone. */
export function choiceCardOptions({
  options,
  answerId,
}: MessageBlockOf<"choice">): MessageBlockOf<"choice">["options"] {
  return answerId ? options.filter(({ id }) => id === answerId) : options;
}

/** What is said of a choice: its question, and a line for each option that it shows. */
export const choiceText = (choice: MessageBlockOf<"choice">): string =>
  [choice.question, ...choiceCardOptions(choice).map(({ label }) => label)].join("\n");

export function threadCardWidth(windowWidth: number): number {
  return Math.min(340, Math.floor(Math.max(0, windowWidth - 40) * 0.9));
}
