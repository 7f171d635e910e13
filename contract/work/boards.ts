import { z } from "zod";
import { Id } from "../primitives.ts";

/** Where the tickets of a space are. */
export const BoardSchema = z.object({
  id: Id,
  spaceId: Id,
  name: z.string(),
  /** What the references of its tickets begin with. */
  ticketPrefix: z.string(),
  createdAt: z.string(),
  updatedAt: z.string(),
});
export type Board = z.infer<typeof BoardSchema>;

export const RenameBoardInput = z
  .object({
    name: z.string().trim().min(1).max(80).optional(),
    ticketPrefix: z
      .string()
      .trim()
      .min(1)
      .max(12)
      .regex(
        /^[A-Za-z][A-Za-z0-9]*$/,
        "Prefix must start with a letter and contain only letters and digits",
      )
      .optional(),
  })
  .refine(
    ({ name, ticketPrefix }) => name !== undefined || ticketPrefix !== undefined,
    "Provide a name or ticketPrefix",
  );
export type RenameBoardInput = z.infer<typeof RenameBoardInput>;

/** Says on the live stream that something changed. */
export const BoardEventSchema = z.object({
  spaceId: Id,
  boardId: Id.optional(),
  ticketId: Id.optional(),
  createdAt: z.string(),
});
export type BoardEvent = z.infer<typeof BoardEventSchema>;
