import { findMentions } from "#shared/composer/mention-tokens.ts";
import type { ComposerMentionOption } from "#shared/composer/mentions.ts";

export interface Selection {
  start: number;
  end: number;
}

export interface Written {
  text: string;
  /**
   * What each mention in the text stands for, as they were chosen: the first group gets the message.
   * Those of the same name are in the text's order.
   */
  mentions: readonly ComposerMentionOption[];
}

export interface Edit extends Written {
  caret: number;
  /** The caret isn't where the field has put it. */
  movesCaret: boolean;
}

const mentionAtEnd = /(?<=^|\s)@([\p{L}\p{N}_-]*)$/u;

/** What stands between an "@" and the caret, when somebody may be named there. */
export const mentionQueryAt = (text: string, caret: number): string | undefined =>
  mentionAtEnd.exec(text.slice(0, caret))?.[1];

/** What follows the "/" of a text that is this one line. */
export const slashQueryOf = (text: string): string | undefined => /^\/([^\r\n]*)$/.exec(text)?.[1];

/** Somebody who writes "@" and a letter right before a mention doesn't want to lose that one. */
function keptApart(text: string, caret: number): string {
  const gap = text[caret] === "@" && mentionQueryAt(text, caret) ? " " : "";
  return text.slice(0, caret) + gap + text.slice(caret);
}

/**
 * What the mentions in the new text stand for. Names may be equal, so a mention is known by its place:
 * what stands behind the caret has moved with the edit.
 */
function mentionsAfter(
  draft: Written,
  selection: Selection,
  text: string,
  caret: number,
  chosen?: { start: number; option: ComposerMentionOption },
): ComposerMentionOption[] {
  const apartBefore = keptApart(draft.text, selection.end);
  const apart = keptApart(text, caret);
  const before = findMentions(apartBefore, draft.mentions);
  const growth = apart.length - apartBefore.length;
  const known = [...draft.mentions, ...(chosen ? [chosen.option] : [])].map((option, order) => ({
    name: option.name,
    option,
    order,
  }));
  const inOrderOfChoice = findMentions(apart, known).toSorted(
    (one, other) => one.named.order - other.named.order,
  );
  return inOrderOfChoice.map(({ start, name, named }) => {
    if (start === chosen?.start) return chosen.option;
    const place = start < caret ? start : start - growth;
    const same = before.find((mention) => mention.start === place && mention.name === name);
    return same?.named ?? named.option;
  });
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
  const mention = isBackspace && before.endsWith(" ") ? mentionUpTo(start - 1, draft) : undefined;
  if (!mention) {
    const mentions = mentionsAfter(draft, selection, typed, caret);
    return { text: typed, mentions, caret, movesCaret: false };
  }
  const text = before.slice(0, mention.start) + after;
  const mentions = mentionsAfter(draft, selection, text, mention.start);
  return { text, mentions, caret: mention.start, movesCaret: true };
}

const mentionUpTo = (place: number, { text, mentions }: Written) =>
  findMentions(text, mentions).find(({ end }) => end === place);

/** Puts the option in the place of what was typed of it. Nothing when the caret has left it. */
export function completeMention(
  draft: Written,
  selection: Selection,
  option: ComposerMentionOption,
): Edit | undefined {
  const typed = draft.text.slice(0, selection.start);
  const query = mentionQueryAt(typed, typed.length);
  if (query === undefined) return undefined;
  const start = typed.length - query.length - 1;
  const completed = `${typed.slice(0, start)}@${option.name} `;
  const text = completed + draft.text.slice(selection.start);
  const caret = completed.length;
  const mentions = mentionsAfter(draft, selection, text, caret, { start, option });
  return { text, mentions, caret, movesCaret: true };
}
