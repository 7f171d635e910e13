/*
 * Turns the query at the caret into the rows to offer, without keeping state. A mention query wins
 * over a slash query, and for a slash the skills come before the actions. An undefined query means
 * that there is nothing to complete, whereas an empty one matches everything.
 */
import type { AgentSkillCatalogEntry } from "#contract/work/skills.ts";
import type { Translate } from "#i18n/t.ts";
import { type ComposerMentionOption, mentionChipKey } from "#shared/composer/mentions.ts";
import { SLASH_ACTIONS, type SlashActionId } from "#shared/composer/prompt.ts";
import type { DraftState } from "./draft.ts";

/** One row of the list above the composer. */
export type Suggestion =
  | { kind: "mention"; key: string; option: ComposerMentionOption }
  | { kind: "skill"; key: string; skill: AgentSkillCatalogEntry }
  | { kind: "action"; key: SlashActionId; label: string };

/**
 * Both limits are applied after filtering, so they keep the first matches in the order of the
 * input. Actions have no limit.
 */
const MENTION_LIMIT = 10;
const SKILL_LIMIT = 8;

const plain = (text: string) => text.trim().toLowerCase();

/** What fits the "@" or the "/" at the caret. */
export function suggestionsFor(
  { mentionQuery, slashQuery }: Pick<DraftState, "mentionQuery" | "slashQuery">,
  targets: readonly ComposerMentionOption[],
  skills: readonly AgentSkillCatalogEntry[],
  t: Translate,
): Suggestion[] {
  // Compared with undefined, because a bare "@" has the query "", which must list the first ten
  // targets.
  if (mentionQuery !== undefined) return mentionsFor(plain(mentionQuery), targets);
  if (slashQuery === undefined) return [];
  const query = plain(slashQuery);
  return [...skillsFor(query, skills), ...actionsFor(query, t)];
}

/**
 * Only the beginning of a name counts: "a" finds Ada and Adam, but "da" finds neither.
 */
const mentionsFor = (query: string, targets: readonly ComposerMentionOption[]) =>
  targets
    .filter(({ name }) => name.toLowerCase().startsWith(query))
    .slice(0, MENTION_LIMIT)
    .map((option): Suggestion => ({ kind: "mention", key: mentionChipKey(option), option }));

/**
 * Here a match may lie anywhere, in the description too, so "first" finds a skill described as
 * "Thinks first".
 */
const skillsFor = (query: string, skills: readonly AgentSkillCatalogEntry[]) =>
  skills
    .filter(({ name, description }) =>
      [name, description].some((text) => text.toLowerCase().includes(query)),
    )
    .slice(0, SKILL_LIMIT)
    .map((skill): Suggestion => ({ kind: "skill", key: `skill:${skill.id}`, skill }));

/**
 * The English label is searched beside the translated one, so that "usage" finds its action in
 * other languages as well.
 */
const actionsFor = (query: string, t: Translate) =>
  SLASH_ACTIONS.map(({ id, label }) => ({ id, english: label, label: t(label) }))
    .filter((action) =>
      [action.english, action.label].some((text) => text.toLowerCase().includes(query)),
    )
    .map(({ id, label }): Suggestion => ({ kind: "action", key: id, label }));
