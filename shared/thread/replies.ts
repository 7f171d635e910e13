/*
 * Checks the reply fields that arrive with events and turns a quote, a text or an attachment into
 * the short line that stands for a message. replyMetadata merges an event's fields over the
 * earlier ones and lets a preview in only after isReplyPreview has passed it. The label functions
 * share one order of preference: written words first, then what names the attachment, then a
 * general label from the caller.
 */
import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { ReplyPreview } from "#contract/messages/message.ts";
import { isRecord } from "#contract/record.ts";
import { displayName } from "../text/display-names.ts";
import { plainTextFromMarkdown } from "../text/plain-text.ts";
import type { EventPayload, LoadedMessage } from "./loaded-thread.ts";

export type ReplyAttachment = NonNullable<ReplyPreview["attachment"]>;

/** What stands for an attachment without a text. */
export interface ReplyLabels {
  photo: string;
  attachment: string;
}

function isReplyAttachment(value: unknown): value is ReplyAttachment {
  return (
    isRecord(value) &&
    (value["kind"] === "image" || value["kind"] === "file") &&
    isId(value["artifactId"]) &&
    typeof value["mimeType"] === "string" &&
    typeof value["name"] === "string"
  );
}

/**
 * Used by a function above it, which works because that function is only called once the module
 * has been evaluated.
 */
const isId = (value: unknown) => typeof value === "string" && value !== "";

/** As the contract's schema, which would bring the schema library into the thread's first frame. */
export function isReplyPreview(value: unknown): value is ReplyPreview {
  // Optional fields may be absent but not null: an attachment of null fails the whole preview.
  return (
    isRecord(value) &&
    ["user", "bot", "system"].includes(String(value["role"])) &&
    (value["botId"] === undefined || isId(value["botId"])) &&
    typeof value["text"] === "string" &&
    (value["attachment"] === undefined || isReplyAttachment(value["attachment"]))
  );
}

export type ReplyFields = Pick<LoadedMessage, "replyToMessageId" | "replyQuote" | "replyPreview">;

/** What an update leaves out stays as it was; a preview of null is taken away. */
export function replyMetadata(payload: EventPayload, previous?: ReplyFields): ReplyFields {
  const { replyToMessageId, replyQuote, replyPreview } = payload;
  const isPreview = replyPreview === null || isReplyPreview(replyPreview);
  // An empty string is a value and replaces the earlier one. Anything that isn't a string, or a
  // malformed preview, counts as left out.
  return {
    replyToMessageId:
      typeof replyToMessageId === "string" ? replyToMessageId : previous?.replyToMessageId,
    replyQuote: typeof replyQuote === "string" ? replyQuote : previous?.replyQuote,
    replyPreview: isPreview ? replyPreview : previous?.replyPreview,
  };
}

const collapsed = (text = "") => text.replace(/\s+/g, " ");
const firstLine = (text = "") => text.split(/\r?\n/, 1)[0] ?? "";

export function replyLineText(quote?: string, text?: string, fallback?: string): string {
  // A quote is kept whole on one line, so "a\n b" gives "a b", while a text is cut at its first
  // break. A text that starts with a line break yields an empty first line and falls through to
  // the fallback.
  return collapsed(quote) || firstLine(text) || firstLine(fallback);
}

/** The first image, else the first file. */
export function replyAttachment(blocks: readonly MessageBlock[]): ReplyAttachment | undefined {
  const block =
    blocks.find(({ kind }) => kind === "image") ?? blocks.find(({ kind }) => kind === "file");
  // Looks redundant after the search, but it narrows the block's type so that the attachment
  // fields can be read.
  if (block?.kind !== "image" && block?.kind !== "file") return undefined;
  const { kind, artifactId, mimeType, name } = block;
  return { kind, artifactId, mimeType, name };
}

function attachmentLabel(attachment: ReplyAttachment | undefined, labels: ReplyLabels): string {
  // An image never shows its file name. A file does, unless the name is empty.
  return attachment?.kind === "image" ? labels.photo : attachment?.name || labels.attachment;
}

export function replyLabel(
  quote: string | undefined,
  text: string | undefined,
  attachment: ReplyAttachment | undefined,
  labels: ReplyLabels,
): string {
  // A quote such as "[image: cat.png]" says no more than the attachment does, so it gives way to
  // the photo label. With a text present the quote is kept.
  const onlyNamesImage =
    attachment?.kind === "image" &&
    !text &&
    (quote === attachment.name || quote === `[image: ${attachment.name}]`);
  return replyLineText(
    onlyNamesImage ? undefined : quote,
    text,
    attachmentLabel(attachment, labels),
  );
}

/** Who wrote a message that came in over a messaging channel. */
export function channelMessageSender(blocks: readonly MessageBlock[]): string | undefined {
  const block = blocks.find(({ kind }) => kind === "channel_message");
  const label = block?.kind === "channel_message" ? block.fromLabel : undefined;
  return displayName(label, "") || undefined;
}

function previewBlockText(block: MessageBlock, isMarkdown: boolean): string {
  if (block.kind === "channel_message") return block.text;
  if (block.kind !== "text") return "";
  return isMarkdown ? plainTextFromMarkdown(block.text) : block.text;
}

export function previewMessageText(
  message: Pick<LoadedMessage, "role" | "blocks">,
  labels: ReplyLabels & { message: string },
): string {
  const pieces = message.blocks.map((block) => previewBlockText(block, message.role === "bot"));
  // Blocks without words gave "" and are dropped before joining, so they leave no double spaces.
  const text = pieces.filter(Boolean).join(" ").trim();
  if (text !== "") return text;
  const attachment = replyAttachment(message.blocks);
  return attachment ? attachmentLabel(attachment, labels) : labels.message;
}
