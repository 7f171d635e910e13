import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { MessageRole } from "#contract/messages/message.ts";
import { visibleTextFromMarkdown } from "./visible-text.ts";

/** Texts longer than this, taken together, can't be quoted. In UTF-16 units. */
export const MAX_QUOTABLE_SOURCE_LENGTH = 100_000;

/** Every row asks when its menu is built, and reading markdown takes time. */
const known = new WeakMap<readonly MessageBlock[], Map<MessageRole, string[]>>();

export function quotableMessageSegments(
  role: MessageRole,
  blocks: readonly MessageBlock[],
): string[] {
  const byRole = known.get(blocks) ?? new Map<MessageRole, string[]>();
  known.set(blocks, byRole);
  const segments = byRole.get(role) ?? quotableTexts(role, blocks);
  byRole.set(role, segments);
  return segments;
}

function quotableTexts(role: MessageRole, blocks: readonly MessageBlock[]): string[] {
  const texts = blocks.flatMap((block) => (block.kind === "text" ? [block.text] : []));
  const length = texts.reduce((sum, text) => sum + text.length, 0);
  if (length > MAX_QUOTABLE_SOURCE_LENGTH) return [];
  const visible = role === "user" ? texts : texts.map(visibleTextFromMarkdown);
  return visible.filter((text) => text.trim() !== "");
}
