import type { TextInputKeyPressEvent } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { textField } from "#platform/input/text-field.ts";
import type { Draft, DraftState } from "./draft.ts";
import { type Suggestion, suggestionsFor } from "./suggestions.ts";
import type { ThreadComposerProps } from "./types.ts";

type Sources = Pick<
  ThreadComposerProps,
  "composerMentionTargets" | "agentSkills" | "onSlashAction"
>;

/** The list above the composer, and what its rows and the keys do with the draft. */
export function useSuggestions(draft: Draft, state: DraftState, sources: Sources) {
  const { t } = useI18n();
  const rows = suggestionsFor(state, sources.composerMentionTargets, sources.agentSkills, t);
  const highlighted = textField.hasListKeys ? rows[state.highlighted] : undefined;

  function choose(row: Suggestion) {
    switch (row.kind) {
      case "mention":
        draft.chooseMention(row.option);
        break;
      case "skill":
        draft.chooseSkill(row.skill);
        break;
      case "action":
        draft.clearText();
        sources.onSlashAction(row.key);
        break;
    }
  }

  function onKeyPress(event: TextInputKeyPressEvent) {
    const key = highlighted && textField.keyOf(event);
    if (!key) return;
    const { length } = rows;
    switch (key.name) {
      case "ArrowDown":
        draft.highlight((state.highlighted + 1) % length);
        break;
      case "ArrowUp":
        draft.highlight((state.highlighted + length - 1) % length);
        break;
      case "Enter":
        choose(highlighted);
        break;
      case "Escape":
        draft.closeList();
        break;
      default:
        return;
    }
    key.take();
  }

  return { rows, highlighted, choose, onKeyPress };
}
