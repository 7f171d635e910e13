/*
 * Puts notes on the latest tool call in a message's blocks and takes them back, and counts
 * repeated tool calls. Adding and removing both work from the end of the list and return new
 * arrays. The streak functions keep no state of their own: the caller passes in the last streak
 * and gets the next one back.
 */
import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { ToolStep } from "../../thread/segments.ts";

function withNote(steps: readonly ToolStep[], note: string): ToolStep[] {
  const last = steps.at(-1);
  if (!last) return [];
  const earlier = steps.slice(0, -1);
  if (last.count === 1) {
    return [...earlier, { ...last, note: last.note ? `${last.note}\n\n${note}` : note }];
  }
  // A step of 3 calls becomes one of 2 and one of 1, so the note stands by the last call alone.
  const noted = { ...last, count: 1, note };
  return [...earlier, { ...last, count: last.count - 1 }, noted];
}

/** Notes something with the last call. Of several calls in one step, the last becomes its own. */
export function noteLastToolStep(blocks: readonly MessageBlock[], note: string): MessageBlock[] {
  const at = blocks.findLastIndex((block) => block.kind === "steps" && block.steps.length > 0);
  return blocks.map((block, index) =>
    index === at && block.kind === "steps"
      ? { ...block, steps: withNote(block.steps, note) }
      : block,
  );
}

/** Takes the last notes back, as many as given. */
export function withoutLastToolStepNotes(
  blocks: readonly MessageBlock[],
  count: number,
): MessageBlock[] {
  let left = count;
  // `left` is shared by all calls, so their order decides which notes go; hence the reversals
  // below, which are undone afterwards. Notes joined on one step count as one.
  const withoutNote = (step: ToolStep): ToolStep => {
    if (left <= 0 || step.note === undefined) return step;
    left -= 1;
    const { note: _note, ...rest } = step;
    return rest;
  };
  const changed = blocks
    .toReversed()
    .map((block) =>
      block.kind === "steps"
        ? { ...block, steps: block.steps.toReversed().map(withoutNote).toReversed() }
        : block,
    );
  return changed.toReversed();
}

/** How often in a row a tool was called with the same arguments. */
export interface ToolCallStreak {
  key: string;
  count: number;
}

export function trackToolCallStreak(
  streak: ToolCallStreak,
  name: string,
  input: unknown,
): ToolCallStreak {
  // The same arguments in another key order make another key, and the count starts again at 1.
  const key = `${name}:${JSON.stringify(input)}`;
  return { key, count: key === streak.key ? streak.count + 1 : 1 };
}

export interface ToolNameStreak {
  name: string;
  count: number;
}

export function trackToolNameStreak(streak: ToolNameStreak, name: string): ToolNameStreak {
  return { name, count: name === streak.name ? streak.count + 1 : 1 };
}
