/*
 * Checks what a user sends into a thread. The schema builds on the one-of-two chat target and adds
 * two cross-field rules, whose errors are reported on `text` and `replyQuote`. A quote is trimmed
 * before its length is measured, so one made of spaces fails instead of arriving empty.
 */
import { z } from "zod";
import { ATTACHMENT_MAX_COUNT, validateThreadsSendInput } from "../messages/attachments.ts";
import { REPLY_QUOTE_MAX_LENGTH } from "../messages/reply-quote.ts";
import { Id } from "../primitives.ts";
import { ChatTargetInput, ClientNonce } from "./targets.ts";

/**
 * A mention may also be a bare `Id`. This form adds the kind, which a bare id does not carry.
 */
export const MentionTargetSchema = z.object({
  kind: z.enum(["bot", "group", "routine", "connector"]),
  id: Id,
});
export type MentionTarget = z.infer<typeof MentionTargetSchema>;

/** One message from the user to a thread. */
export const ThreadsSendInput = ChatTargetInput.extend({
  imageHandling: z.enum(["confirm", "file"]).optional(),
  text: z.string().optional(),
  artifactIds: z.array(Id).max(ATTACHMENT_MAX_COUNT).optional(),
  mentions: z
    .array(z.union([Id, MentionTargetSchema]))
    .max(64)
    .optional(),
  replyToMessageId: Id.optional(),
  replyQuote: z.string().trim().min(1).max(REPLY_QUOTE_MAX_LENGTH).optional(),
  clientNonce: ClientNonce.optional(),
  executionKind: z.enum(["conversation", "task"]).optional(),
  targetRunId: Id.optional(),
})
  .refine(validateThreadsSendInput, {
    path: ["text"],
    error: "Provide text or at least one attachment",
  })
  .refine((input) => input.replyQuote === undefined || input.replyToMessageId !== undefined, {
    path: ["replyQuote"],
    error: "replyQuote requires replyToMessageId",
  });
export type ThreadsSendInput = z.infer<typeof ThreadsSendInput>;
