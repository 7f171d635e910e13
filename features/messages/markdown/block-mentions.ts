import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";
import { findMentions } from "#shared/composer/mention-tokens.ts";
import type { MentionTarget } from "../types.ts";
import { plainTextLinkParts } from "./links/plain-links.ts";
import { withMentions } from "./mention-links.ts";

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
  // A bot wins over an app of the same name.
  const ranked = [...targets.filter(({ kind }) => !kind), ...targets.filter(({ kind }) => kind)];
  const byName = new Map(ranked.toReversed().map((each) => [each.name.toLowerCase(), each]));
  return blocks.map((block) =>
    block.kind === "text" && block.text.includes("@")
      ? { ...block, mentionParts: mentionParts(block.text, [...byName.values()]) }
      : block,
  );
}

const mentionParts = (text: string, targets: readonly MentionTarget[]): MentionPart[] =>
  plainTextLinkParts(text).flatMap(({ type, value }) =>
    type === "link" ? [{ text: value }] : cutAtMentions(value, targets),
  );

function cutAtMentions(text: string, targets: readonly MentionTarget[]): MentionPart[] {
  const parts: MentionPart[] = [];
  let end = 0;
  for (const mention of findMentions(text, targets)) {
    parts.push({ text: text.slice(end, mention.start) });
    end = mention.end;
    parts.push(mentionPart(text.slice(mention.start, end), mention.named));
  }
  return [...parts, { text: text.slice(end) }].filter((part) => part.text !== "");
}

const mentionPart = (text: string, target: MentionTarget): MentionPart =>
  target.kind
    ? { text, kind: "connector", logo: target.logo ?? null }
    : { text, kind: "bot", botId: target.id };
