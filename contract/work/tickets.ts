/*
 * Defines tickets, their comments and the inputs that list, read, create, change, move and comment
 * on them. The status and priority lists feed both the schemas and the types. Limits on text
 * length sit on the inputs, not on the tickets that are read back.
 */
import { z } from "zod";
import { Id } from "../primitives.ts";

/**
 * A new status that ends a ticket must also be added to isTicketCompletedStatus, which names its
 * statuses one by one.
 */
export const TICKET_STATUSES = ["todo", "doing", "review", "blocked", "done", "closed"] as const;
export const TicketStatusSchema = z.enum(TICKET_STATUSES);
export type TicketStatus = z.infer<typeof TicketStatusSchema>;

export const TICKET_PRIORITIES = ["low", "normal", "high", "urgent"] as const;
export const TicketPrioritySchema = z.enum(TICKET_PRIORITIES);
export type TicketPriority = z.infer<typeof TicketPrioritySchema>;

export const TICKET_TITLE_MAX_LENGTH = 200;
export const TICKET_DESCRIPTION_MAX_LENGTH = 20_000;
export const TICKET_COMMENT_MAX_LENGTH = 10_000;

export const TicketSchema = z.object({
  id: Id,
  boardId: Id,
  spaceId: Id,
  number: z.int().min(1),
  ref: z.string(),
  title: z.string(),
  description: z.string().nullable(),
  status: TicketStatusSchema,
  priority: TicketPrioritySchema,
  assigneeBotId: Id.nullable(),
  createdByBotId: Id.nullable(),
  createdByUserId: Id.nullable(),
  createdAt: z.string(),
  updatedAt: z.string(),
  completedAt: z.string().nullable(),
});
export type Ticket = z.infer<typeof TicketSchema>;

export const TicketCommentSchema = z.object({
  id: Id,
  ticketId: Id,
  body: z.string(),
  authorBotId: Id.nullable(),
  authorUserId: Id.nullable(),
  authorName: z.string().nullable(),
  createdAt: z.string(),
  updatedAt: z.string(),
});
export type TicketComment = z.infer<typeof TicketCommentSchema>;

/**
 * Every filter may be left out, and an empty object is valid.
 */
export const ListTicketsInput = z.object({
  boardId: Id.optional(),
  status: TicketStatusSchema.optional(),
  assigneeBotId: Id.optional(),
  /** What to search for. */
  q: z.string().trim().max(200).optional(),
});
export type ListTicketsInput = z.infer<typeof ListTicketsInput>;

export const ListTicketsOutput = z.object({ tickets: z.array(TicketSchema) });
export type ListTicketsOutput = z.infer<typeof ListTicketsOutput>;

/**
 * Compares two booleans: with neither or both given they are equal and the input is refused; {
 * ref: "A-1" } gives false against true and passes.
 */
export const GetTicketInput = z
  .object({ id: Id.optional(), ref: z.string().trim().min(1).max(120).optional() })
  .refine(({ id, ref }) => Boolean(id) !== Boolean(ref), "Provide exactly one of id or ref");
export type GetTicketInput = z.infer<typeof GetTicketInput>;

/**
 * Trimmed before it is measured, so a title of spaces becomes empty and is refused, in updates
 * too.
 */
const title = z.string().trim().min(1).max(TICKET_TITLE_MAX_LENGTH);
/**
 * Neither trimmed nor given a minimum: an empty description is valid, and leading spaces, which
 * can matter in Markdown, survive.
 */
const description = z.string().max(TICKET_DESCRIPTION_MAX_LENGTH);

/**
 * The board may be left out, but a bot must be assigned from the start.
 */
export const CreateTicketInput = z.object({
  boardId: Id.optional(),
  title,
  description: description.optional(),
  priority: TicketPrioritySchema.default("normal"),
  assigneeBotId: Id,
});
export type CreateTicketInput = z.infer<typeof CreateTicketInput>;

/** What is absent stays as it is. */
export const UpdateTicketInput = z.object({
  id: Id,
  title: title.optional(),
  description: description.nullish(),
  /** Null stands for "normal": a ticket always has a priority. */
  priority: TicketPrioritySchema.nullish(),
  status: TicketStatusSchema.optional(),
  assigneeBotId: Id.optional(),
});
export type UpdateTicketInput = z.infer<typeof UpdateTicketInput>;

export const MoveTicketInput = z.object({ id: Id, status: TicketStatusSchema });
export type MoveTicketInput = z.infer<typeof MoveTicketInput>;

/**
 * A comment of nothing but spaces is refused, since trimming comes before the minimum.
 */
export const CommentTicketInput = z.object({
  ticketId: Id,
  body: z.string().trim().min(1).max(TICKET_COMMENT_MAX_LENGTH),
});
export type CommentTicketInput = z.infer<typeof CommentTicketInput>;

/**
 * Takes any string, so callers needn't parse the status first; an unknown one counts as not
 * completed.
 */
export function isTicketCompletedStatus(status: string): boolean {
  return status === "done" || status === "closed";
}
