import { serializeComposerPrompt } from "#shared/composer/prompt.ts";
import type { DraftState } from "./draft.ts";
import type { ComposerContext, ComposerSnapshot } from "./types.ts";

/** Always with the fields in this order: two snapshots are compared by their JSON. */
export const takeSnapshot = (
  { text, skill, mentions }: DraftState,
  { replyTargetId, replyQuote, attachmentIds }: ComposerContext,
): ComposerSnapshot => ({
  promptText: serializeComposerPrompt(text, skill, mentions),
  mentions,
  skill,
  replyTargetId,
  replyQuote,
  attachmentIds,
});
