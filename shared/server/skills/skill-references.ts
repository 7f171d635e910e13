/*
 * Finds references to skills in prompts and routines, and expands or renames them. A forced call
 * on the first line takes precedence; only if it matches no skill are "@" mentions looked up.
 * Known names are tried longest first and compared through skillNameKey, so case doesn't matter.
 * Extraction, expansion and renaming share one pattern builder, which keeps them agreed on where a
 * mention starts and ends.
 */
import type { AgentSkill } from "#contract/work/skills.ts";
import { escapedPattern } from "../../composer/mention-tokens.ts";
import { findSkillByName, skillNameKey } from "./catalog.ts";
import { SKILL_NAME_MAX_LENGTH } from "./skill-md.ts";

const mentionLead = String.raw`(?<=^|[\s(,，。、；：！？（【「『《])`;
const mentionEnd = String.raw`(?=$|[\s,.)，。、；：！？）】」』》])`;
const word = String.raw`[A-Za-z][\w-]*`;
/**
 * Takes one to six words, and may run on into the sentence; guessMentions cuts the surplus.
 */
const genericMention = new RegExp(`${mentionLead}@(${word}(?: +${word}){0,5})${mentionEnd}`, "g");

const stopWords = new Set(
  "then and or to for with from via before after please the a an".split(" "),
);

/** The skill that a prompt's first line calls, as "/Name" or "Use skill: Name". */
export function extractForcedSkillName(prompt: string): { name: string; rest: string } | null {
  const [firstLine = "", ...lines] = prompt.trimStart().split("\n");
  if (/[\r\u2028\u2029]/.test(firstLine)) return null;
  const candidate = /^(?:\/|use\s+skill:)(.*)$/i.exec(firstLine)?.[1] ?? "";
  // Further slashes go too, so "// Deploy App " gives "Deploy App".
  const name = candidate.trim().replace(/^\/+/, "").trim();
  if (!name || name.length > SKILL_NAME_MAX_LENGTH) return null;
  // The composer's own slash actions open settings, and are no skills.
  if (/^(?:chat\s+settings|settings:)/i.test(name)) return null;
  return { name, rest: lines.join("\n").trimStart() };
}

export function formatForcedSkillPrompt(name: string, content: string, rest = ""): string {
  const block = `Use skill: ${name}\n\n${content.trim()}`;
  return rest.trim() ? `${block}\n\n${rest.trim()}` : block;
}

function longestFirst(names: Iterable<string>): string[] {
  // A blank name has to go, as it would add an empty alternative that matches a bare "@".
  const trimmed = [...names].map((name) => name.trim()).filter((name) => name !== "");
  return trimmed.toSorted((a, b) => b.length - a.length);
}

/** The first of the names that fits wins. */
function mentionsOf(names: readonly string[]): RegExp {
  // Names are escaped, so "C++" is matched literally. The pattern is built anew for each call, so
  // no search position carries over.
  return new RegExp(`${mentionLead}@(${names.map(escapedPattern).join("|")})${mentionEnd}`, "giu");
}

function distinctNames(names: readonly string[]): string[] {
  const first = new Map<string, string>();
  // The first spelling of a name is the one kept.
  for (const name of names) if (!first.has(skillNameKey(name))) first.set(skillNameKey(name), name);
  return [...first.values()];
}

function guessMentions(text: string): string[] {
  const names = [...text.matchAll(genericMention)].map(([, run = ""]) => {
    const words = run.split(/ +/);
    // Drops stop words from the end only: "Daily Report then" becomes "Daily Report". A run of
    // nothing but stop words keeps its first word.
    const last = words.findLastIndex((each) => !stopWords.has(each.toLowerCase()));
    return words.slice(0, Math.max(last, 0) + 1).join(" ");
  });
  return distinctNames(names.filter((name) => skillNameKey(name) !== "everyone"));
}

/** The skills that a routine names as "@Name". Without known names it guesses where a name ends. */
export function extractRoutineSkillMentions(text: string, known: readonly string[] = []): string[] {
  if (known.length === 0) return guessMentions(text);
  const names = longestFirst(known);
  const found = [...text.matchAll(mentionsOf(names))].map(([, name = ""]) => skillNameKey(name));
  const mentioned = new Set(found);
  // Returns the known spelling, not the one in the text, with longer names first.
  return distinctNames(names.filter((name) => mentioned.has(skillNameKey(name))));
}

function beginsWithSkill(rest: string, content: string): boolean {
  const [text, skill] = [rest.trim(), content.trim()];
  // The content must be followed by a line end or nothing, or a rest that merely starts with the
  // same words would pass as already expanded.
  return text.startsWith(skill) && /^(?:\r?\n|$)/.test(text.slice(skill.length));
}

/** Puts the text of a forced skill, or else of each mentioned one, before the rest of the prompt. */
export function expandSkillReferencesInPrompt(
  prompt: string,
  skills: readonly Pick<AgentSkill, "name" | "content">[],
): string {
  const forced = extractForcedSkillName(prompt);
  const skill = forced && findSkillByName(skills, forced.name);
  if (skill) {
    // Keeps expansion from adding the same content again when it is applied to its own result.
    if (beginsWithSkill(forced.rest, skill.content)) return prompt.trimStart();
    return formatForcedSkillPrompt(skill.name, skill.content, forced.rest);
  }
  const known = skills.map(({ name }) => name);
  const names = extractRoutineSkillMentions(prompt, known);
  const blocks = names
    .flatMap((name) => findSkillByName(skills, name) ?? [])
    .map(({ name, content }) => formatForcedSkillPrompt(name, content));
  // Without a match the prompt goes back untouched, double spaces included.
  if (blocks.length === 0) return prompt;
  // Taking out a mention leaves two spaces behind, which are joined into one; this also affects
  // runs of spaces elsewhere in the prompt.
  const remaining = prompt
    .replace(mentionsOf(names), "")
    .replace(/[ \t]{2,}/g, " ")
    .trim();
  return (remaining ? [...blocks, remaining] : blocks).join("\n\n");
}

/** `renames` leads from old names to new ones. */
export function renameRoutineSkillMentions(
  text: string,
  renames: ReadonlyMap<string, string>,
): string {
  const oldNames = longestFirst(renames.keys());
  if (oldNames.length === 0) return text;
  // If two old names differ only in case or outer spaces, the later entry wins.
  const byKey = new Map([...renames].map(([old, name]) => [skillNameKey(old), name]));
  // A single pass never looks at inserted names again, so Ship can become "Ship It" while "Ship
  // It" becomes something else. The function also keeps "$&" in a new name literal.
  return text.replace(
    mentionsOf(oldNames),
    (_, old: string) => `@${byKey.get(skillNameKey(old)) ?? old}`,
  );
}
