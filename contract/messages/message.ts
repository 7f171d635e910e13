import { z } from "zod";
import { GroupMemberSchema } from "../bots/member.ts";
import { ComputerStatusSchema } from "../computers/computer.ts";
import { Id } from "../primitives.ts";
import { MessageBlock } from "./blocks.ts";
import { RunSchema } from "./runs.ts";

export const MessageRole = z.enum(["user", "bot", "system"]);
export type MessageRole = z.infer<typeof MessageRole>;

/** What a reply shows of the message that it answers. */
export const ReplyPreviewSchema = z.object({
  role: MessageRole,
  botId: Id.optional(),
  text: z.string(),
  /** Its first image, else its first file. */
  attachment: z
    .object({
      kind: z.enum(["image", "file"]),
      artifactId: Id,
      mimeType: z.string(),
      name: z.string(),
    })
    .optional(),
});
export type ReplyPreview = z.infer<typeof ReplyPreviewSchema>;

/** One durable message. */
export const ThreadMessageSchema = z.object({
  id: Id,
  threadId: Id,
  seq: z.int().min(0),
  role: MessageRole,
  blocks: z.array(MessageBlock),
  botId: Id.optional(),
  replyToMessageId: Id.optional(),
  replyQuote: z.string().optional(),
  replyPreview: ReplyPreviewSchema.nullish(),
  runId: Id.optional(),
  /** The voice call that it belongs to. */
  callId: z.string().optional(),
  /** By which the device that sent it knows it again. */
  clientNonce: z.string().optional(),
  createdAt: z.string(),
});
export type ThreadMessage = z.infer<typeof ThreadMessageSchema>;

/** What "threads/messages" takes as `before` for the next older page; null at the start. */
const olderCursor = z.int().min(0).nullable();

export const ThreadSnapshotSchema = z.object({
  threadId: Id,
  /** The last event that the snapshot includes; -1 when it includes none. */
  cursor: z.int().min(-1),
  /** The newest ones, oldest first. */
  messages: z.array(ThreadMessageSchema),
  olderCursor,
  botId: Id.optional(),
  groupId: Id.optional(),
  groupName: z.string().optional(),
  members: z.array(GroupMemberSchema).optional(),
  run: RunSchema.nullable(),
  activeRuns: z.array(RunSchema).optional(),
  computer: ComputerStatusSchema.optional(),
});
export type ThreadSnapshot = z.infer<typeof ThreadSnapshotSchema>;

/** Messages older than a cursor, or those around a message; oldest first. */
export const ThreadMessagePageSchema = z.object({
  threadId: Id,
  messages: z.array(ThreadMessageSchema),
  olderCursor,
  /** The page is complete up to here; the next newer page starts after it. */
  coveredThroughSeq: z.int().min(0).optional(),
});
export type ThreadMessagePage = z.infer<typeof ThreadMessagePageSchema>;
