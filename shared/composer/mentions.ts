/*
 * Describes the things that can be mentioned and works on the chips chosen from them. The field
 * "kind" tells the variants apart, and a chip is tied to the prompt by its name alone, through the
 * search in mention-tokens.ts. On sending, chips are sorted by kind or turned into targets, and
 * text can be freed of the mentions that the chips already express.
 */
import type { MentionTarget } from "#contract/catalogue/send-input.ts";
import { findMentions, hasMentionToken, withoutMentions } from "./mention-tokens.ts";

/**
 * The type below is derived from this list, so a new kind is added here and then needs a variant
 * in ComposerMentionOption.
 */
export const COMPOSER_MENTION_KINDS = ["bot", "group", "routine", "connector", "everyone"] as const;
export type ComposerMentionKind = (typeof COMPOSER_MENTION_KINDS)[number];

interface MentionBase {
  id: string;
  /** Also what follows "@" in the prompt. */
  name: string;
  subtitle?: string;
}

export interface BotMention extends MentionBase {
  kind: "bot";
  color?: string | undefined;
  avatarSet?: string | null | undefined;
}

export interface RoutineMention extends MentionBase {
  kind: "routine";
  botId: string;
}

export interface ConnectorMention extends MentionBase {
  kind: "connector";
  /** Absent for an app of the catalogue that nobody has connected. */
  connectionId?: string | undefined;
  authStatus: "connected" | "needs_auth";
  logo: string | null;
}

export interface PlainMention extends MentionBase {
  kind: "group" | "everyone";
  color?: string | undefined;
}

/** Something that "@" offers and, once chosen, a chip of the composer. */
export type ComposerMentionOption = BotMention | RoutineMention | ConnectorMention | PlainMention;

/** Two chips with one key are one chip. */
export function mentionChipKey({ kind, id }: Pick<ComposerMentionOption, "kind" | "id">): string {
  // The kind is part of the key because a bot and a group could have the same id.
  return `${kind}:${id}`;
}

export function mentionStillInPrompt(prompt: string, { name }: { name: string }): boolean {
  return hasMentionToken(prompt, name);
}

export function stripMentionKinds(
  text: string,
  chips: readonly ComposerMentionOption[],
  kinds: readonly ComposerMentionKind[],
): string {
  const mentions = findMentions(text, chips).filter(({ named }) => kinds.includes(named.kind));
  return withoutMentions(text, mentions).trim();
}

export function partitionComposerMentions(chips: readonly ComposerMentionOption[]) {
  // The type guard narrows each list to its variant, so callers can read fields such as a
  // routine's botId without a cast.
  const ofKind = <Kind extends ComposerMentionKind>(kind: Kind) =>
    chips.filter((chip): chip is ComposerMentionOption & { kind: Kind } => chip.kind === kind);
  return {
    bots: ofKind("bot"),
    groups: ofKind("group"),
    routines: ofKind("routine"),
    connectors: ofKind("connector"),
    everyone: chips.some(({ kind }) => kind === "everyone"),
  };
}

/** The chips as "threads/send" takes them. "@everyone" stays in the text instead. */
export function toThreadMentionPayload(chips: readonly ComposerMentionOption[]): MentionTarget[] {
  return chips.flatMap((chip): MentionTarget[] => {
    if (chip.kind === "everyone") return [];
    if (chip.kind !== "connector") return [{ kind: chip.kind, id: chip.id }];
    const { connectionId, authStatus } = chip;
    // An empty connectionId counts as absent, hence "||" and not "??".
    const id = connectionId || chip.id;
    // A connectionId outweighs "needs_auth": such a chip is sent under that id.
    const isConnected = authStatus !== "needs_auth" || Boolean(connectionId);
    // An id from the catalogue names an app and no connection, so it is left out even if the chip
    // says "connected".
    return isConnected && id && !id.startsWith("catalog:") ? [{ kind: chip.kind, id }] : [];
  });
}
