import {
  type ComposerMentionOption,
  mentionChipKey,
  mentionStillInPrompt,
} from "#shared/composer/mentions.ts";

export interface Selection {
  start: number;
  end: number;
}

/** The text and the chips that stand in it. */
export interface Written {
  text: string;
  mentions: readonly ComposerMentionOption[];
}

export interface Edit extends Written {
  caret: number;
  /** The caret isn't where the field has put it. */
  movesCaret: boolean;
}

const mentionAtEnd = /(?<=^|\s)@([\p{L}\p{N}_-]*)$/u;
const endsInName = /[\p{L}\p{N}_-]$/u;

/** What stands between an "@" and the caret, when somebody may be named there. */
export const mentionQueryAt = (text: string, caret: number): string | undefined =>
  mentionAtEnd.exec(text.slice(0, caret))?.[1];

/** What follows the "/" of a text that is this one line. */
export const slashQueryOf = (text: string): string | undefined => /^\/([^\r\n]*)$/.exec(text)?.[1];

/** The longest token of a chip with which the text ends, its blank included. */
export function mentionEndingAt(text: string, mentions: readonly ComposerMentionOption[]) {
  return mentions
    .map((chip) => ({ chip, token: `@${chip.name} ` }))
    .filter(({ token }) => text.endsWith(token) && !endsInName.test(text.slice(0, -token.length)))
    .map(({ chip, token }) => ({ chip, length: token.length }))
    .toSorted((one, other) => other.length - one.length)[0];
}

/** Keeps the list as it is when nothing is dropped. */
function withoutGone(mentions: readonly ComposerMentionOption[], text: string) {
  const left = mentions.filter((chip) => mentionStillInPrompt(text, chip));
  return left.length === mentions.length ? mentions : left;
}

/**
 * The field has a new text. A backspace behind a mention takes the whole mention. Between two equal
 * characters only the `key` tells a backspace from the Delete key.
 */
export function editText(draft: Written, selection: Selection, typed: string, key?: string): Edit {
  const { start, end } = selection;
  const before = draft.text.slice(0, start);
  const after = draft.text.slice(start);
  const growth = typed.length - draft.text.length;
  const isBackspace =
    key !== "Delete" && start === end && start > 0 && typed === before.slice(0, -1) + after;
  // The caret stays where it is, so the field reports no new selection afterwards.
  const deletesAhead =
    !isBackspace && start === end && growth < 0 && typed === before + after.slice(-growth);
  const caret = deletesAhead ? start : Math.min(Math.max(end + growth, 0), typed.length);
  const mention = isBackspace ? mentionEndingAt(before, draft.mentions) : undefined;
  if (!mention) {
    return { text: typed, mentions: withoutGone(draft.mentions, typed), caret, movesCaret: false };
  }
  const tokenStart = before.length - mention.length;
  const text = before.slice(0, tokenStart) + after;
  return { text, mentions: withoutGone(draft.mentions, text), caret: tokenStart, movesCaret: true };
}

/** Puts the option in the place of what was typed of it. Nothing when the caret has left it. */
export function completeMention(
  draft: Written,
  selection: Selection,
  option: ComposerMentionOption,
): Edit | undefined {
  const typed = draft.text.slice(0, selection.start);
  const query = mentionQueryAt(typed, typed.length);
  if (query === undefined) return undefined;
  const before = typed.slice(0, typed.length - query.length - 1);
  const after = draft.text.slice(selection.start);
  const completed = `${before}@${option.name} `;
  const others = withoutGone(draft.mentions, before + after);
  const isKept = others.some((chip) => mentionChipKey(chip) === mentionChipKey(option));
  return {
    text: completed + after,
    mentions: isKept ? others : [...others, option],
    caret: completed.length,
    movesCaret: true,
  };
}
