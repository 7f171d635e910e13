import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";
import { escapedPattern } from "#shared/composer/mention-tokens.ts";
import type { MentionTarget } from "../types.ts";
import { withMentions } from "./mention-links.ts";
import { plainTextLinkParts } from "./links/plain-links.ts";

/** A piece of a user's own text, as written, with its "@". */
export type MentionPart =
  | { text: string; kind?: undefined }
  | { text: string; kind: "bot"; botId: string }
  | { text: string; kind: "connector"; logo: string | null };

/** A block whose text has been looked through for mentions. */
export type MentionedBlock = MessageBlock & { mentionParts?: MentionPart[] };

/**
 * In a bot's message the mentions become links in the markdown; a user's text, which is read as it
 * stands (`literal`), is cut into parts instead.
 */
export function withBlockMentions(
  blocks: readonly MessageBlock[],
  targets: readonly MentionTarget[],
  { literal = false }: { literal?: boolean } = {},
): MentionedBlock[] {
  return literal ? withMentionParts(blocks, targets) : withMentionLinks(blocks, targets);
}

function withMentionLinks(
  blocks: readonly MessageBlock[],
  targets: readonly MentionTarget[],
): MessageBlock[] {
  const texts = withMentions(
    blocks.filter(isProse).map(({ text }) => text),
    targets,
  );
  let next = 0;
  return blocks.map((block) => (isProse(block) ? { ...block, text: texts[next++] ?? "" } : block));
}

const isProse = (block: MessageBlock): block is MessageBlockOf<"text" | "progress"> =>
  block.kind === "text" || (block.kind === "progress" && !block.activity);

function withMentionParts(
  blocks: readonly MessageBlock[],
  targets: readonly MentionTarget[],
): MentionedBlock[] {
  const texts = blocks.flatMap((block) => (block.kind === "text" ? [block.text] : []));
  const candidates = mentionable(targets, texts.join("\n").toLowerCase());
  if (candidates.length === 0) return [...blocks];
  const names = candidates.map(({ name }) => escapedPattern(name)).join("|");
  const token = new RegExp(`((?<![\\p{L}\\p{N}_-])@(?:${names})(?![\\p{L}\\p{N}_-]))`, "iu");
  return blocks.map((block) =>
    block.kind === "text"
      ? { ...block, mentionParts: mentionParts(block.text, token, candidates) }
      : block,
  );
}

/** The longest names first, since one name may begin another. */
const mentionable = (targets: readonly MentionTarget[], text: string): MentionTarget[] =>
  targets
    .filter(
      ({ name, kind }) => name.trim() !== "" && (!kind || text.includes(`@${name.toLowerCase()}`)),
    )
    .toSorted((one, other) => other.name.length - one.name.length);

function mentionParts(text: string, token: RegExp, targets: MentionTarget[]): MentionPart[] {
  return plainTextLinkParts(text).flatMap((part) =>
    part.type === "link"
      ? [{ text: part.value }]
      : part.value
          .split(token)
          .map((piece, index) => (index % 2 === 0 ? { text: piece } : mentionPart(piece, targets)))
          .filter((piece) => piece.text !== ""),
  );
}

function mentionPart(text: string, targets: MentionTarget[]): MentionPart {
  const name = text.slice(1).toLowerCase();
  const named = targets.filter((target) => target.name.toLowerCase() === name);
  const target = named.find(({ kind }) => !kind) ?? named[0];
  if (!target) return { text };
  return target.kind
    ? { text, kind: "connector", logo: target.logo ?? null }
    : { text, kind: "bot", botId: target.id };
}
