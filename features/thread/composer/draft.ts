import type { AgentSkillCatalogEntry } from "#contract/work/skills.ts";
import type { ComposerMentionOption } from "#shared/composer/mentions.ts";
import { createListeners } from "#shared/state/listeners.ts";
import { isSameRecord } from "#ui/hooks/keep.ts";
import {
  completeMention,
  type Edit,
  editText,
  mentionQueryAt,
  type Selection,
  slashQueryOf,
  type Written,
} from "./draft-edits.ts";

export interface DraftState extends Written {
  skill: AgentSkillCatalogEntry | null;
  /** What "@" and "/" are to be completed with; nothing when neither list is wanted. */
  mentionQuery?: string | undefined;
  slashQuery?: string | undefined;
  /** The row of the list that Return chooses, where keys do that. */
  highlighted: number;
  /** Where the field has to put its caret, until it says where that is. */
  selection?: Selection | undefined;
}

const empty: DraftState = { text: "", mentions: [], skill: null, highlighted: 0 };
const atStart: Selection = { start: 0, end: 0 };

/**
 * The message that is being written. It is read and changed at once: texts, carets and the press on
 * Send may all come between two drawings.
 */
export function createDraft() {
  const { subscribe, notify } = createListeners();
  let state = empty;
  let selection = atStart;
  let lastKey: string | undefined;

  function change(next: Partial<DraftState>) {
    const changed = { ...state, ...next };
    if (isSameRecord(changed, state)) return; // most carets move without any effect
    state = changed;
    notify();
  }

  const queries = ({ text, skill }: Pick<DraftState, "text" | "skill">) => ({
    mentionQuery: mentionQueryAt(text, selection.start),
    slashQuery: skill ? undefined : slashQueryOf(text),
  });

  function apply({ text, mentions, caret, movesCaret }: Edit) {
    selection = { start: caret, end: caret };
    change({
      text,
      mentions,
      highlighted: 0,
      selection: movesCaret ? selection : undefined,
      ...queries({ text, skill: state.skill }),
    });
  }

  return {
    subscribe,
    read: () => state,
    press: (key: string) => void (lastKey = key),
    type(text: string) {
      apply(editText(state, selection, text, lastKey));
      lastKey = undefined;
    },
    select(next: Selection) {
      // Browsers also report a caret that hasn't moved, such as after the Escape that closed a list.
      const hasMoved = next.start !== selection.start || next.end !== selection.end;
      selection = next;
      change({ selection: undefined, ...(hasMoved && queries(state)) });
    },
    chooseMention(option: ComposerMentionOption) {
      const edit = completeMention(state, selection, option);
      if (edit) apply(edit);
    },
    /** What was typed to find the skill goes. */
    chooseSkill(skill: AgentSkillCatalogEntry) {
      selection = atStart;
      change({ skill, text: "", slashQuery: undefined });
    },
    /** The function returned says whether the person has written or moved the caret since. */
    noteWriting() {
      const { text } = state;
      const { start } = selection;
      return () => text !== state.text || start !== selection.start;
    },
    /**
     * For dictated text, which leaves an open list and the caret where they are. Only a caret that
     * waits at the end stays at the end.
     */
    append(added: string, isWriting: boolean) {
      const gap = added && /\S$/.test(state.text) ? " " : "";
      const text = state.text + gap + added;
      const follows = !isWriting && selection.start === state.text.length;
      selection = follows ? { start: text.length, end: text.length } : { ...selection };
      change({ text, selection });
    },
    removeSkill: () => change({ skill: null }),
    clearText() {
      selection = atStart;
      change({ text: "", slashQuery: undefined });
    },
    highlight: (highlighted: number) => change({ highlighted }),
    closeList: () => change({ mentionQuery: undefined, slashQuery: undefined }),
    reset() {
      selection = atStart;
      state = empty;
      notify();
    },
  };
}

export type Draft = ReturnType<typeof createDraft>;
