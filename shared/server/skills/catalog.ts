/*
 * Holds the rules for comparing, merging and listing skills by name. Names are compared through
 * skillNameKey, so lookup and merging ignore case and surrounding white space alike. The
 * instruction text is built from a list that the caller has already put in order, since only its
 * beginning is listed.
 */
import type { AgentSkill, AgentSkillSource } from "#contract/work/skills.ts";

type Named = Pick<AgentSkill, "name">;
type Listed = Pick<AgentSkill, "name" | "description">;

const MAX_LISTED_SKILLS = 50;

/** What two names of the same skill have in common. */
export const skillNameKey = (name: string) => name.trim().toLowerCase();

/**
 * Skills from these two sources are the ones that the instruction text below tells a bot not to
 * update or delete.
 */
export function isSkillReadOnly(source: AgentSkillSource): boolean {
  return source === "builtin" || source === "plugin";
}

export function findSkillByName<Skill extends Named>(
  skills: readonly Skill[],
  name: string,
): Skill | undefined {
  // A blank name finds nothing, even if a skill with a blank name exists.
  const key = skillNameKey(name);
  return key ? skills.find((skill) => skillNameKey(skill.name) === key) : undefined;
}

/** A user's own skill takes the place of a built-in one of the same name. */
export function mergeBuiltinSkills<Builtin extends Named, Own extends Named>(
  builtin: readonly Builtin[],
  own: readonly Own[],
): (Builtin | Own)[] {
  // Own skills come last and keep their order. Duplicates within either list stay.
  return [...builtin.filter(({ name }) => !findSkillByName(own, name)), ...own];
}

export function skillCatalogLine({ name, description }: Listed): string {
  return `- ${name}: ${description}`;
}

/** What a bot's instructions say about its skills. */
export function formatSkillsCatalogInstruction(skills: readonly Listed[]): string | undefined {
  // No skills means no text at all, not a heading above an empty list.
  if (skills.length === 0) return undefined;
  // Skills after the 50th are left out without a notice, so the order of the list decides which
  // ones a bot hears of.
  return [
    "Available skills (Claude Agent Skills: SKILL.md recipes shared across assistants, generic how-tos rather than account-specific routines; your agent runtime already understands the format, and Velmorix stores the skills and injects them):",
    ...skills.slice(0, MAX_LISTED_SKILLS).map(skillCatalogLine),
    "When a skill matches the user's request, call skill_read for that name and follow it immediately. Prefer matching skills over improvising multi-step recipes.",
    "Users can force a skill with /Name in the composer. Routines may mention a skill as @Name — that loads the skill at fire time.",
    "Create a skill with skill_create when a multi-step task is worth repeating (or when asked). After creating one, mention /Name so the user can open it.",
    "Only skill_update / skill_delete user-created skills (not builtin or plugin).",
  ].join("\n");
}
