import { findMentions } from "./mention-tokens.ts";
import type { ComposerMentionOption } from "./mentions.ts";

/** What "/" offers besides the skills. */
export const SLASH_ACTIONS = [
  { id: "chat-settings", label: "Chat Settings" },
  { id: "settings-general", label: "Settings: General" },
  { id: "settings-usage", label: "Settings: Usage" },
] as const;
export type SlashActionId = (typeof SLASH_ACTIONS)[number]["id"];

/** The message as text. A skill travels as its first line; nothing else marks it. */
export function serializeComposerPrompt(
  draft: string,
  skill: { name: string } | null,
  chips: readonly ComposerMentionOption[],
): string {
  const written = draft.trimStart();
  const found = new Set(findMentions(written, chips).map(({ named }) => named.name));
  const missing = chips.filter(({ name }) => !found.has(name));
  const prefix = missing.map(({ name }) => `@${name}`).join(" ");
  const text = [prefix, written].filter((part) => part.trim()).join(" ");
  if (!skill) return text.trimEnd();
  return text ? `/${skill.name}\n${text}` : `/${skill.name}`;
}

/** One line of at most that many characters. */
export function truncateSlashDescription(description: string, maximum = 72): string {
  const line = description.replace(/\s+/g, " ").trim();
  const characters = Array.from(line);
  if (characters.length <= maximum) return line;
  return `${characters
    .slice(0, maximum - 1)
    .join("")
    .trimEnd()}…`;
}
