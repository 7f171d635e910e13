/*
 * Defines an item of a bot's scratchpad and the input that creates one. The length limits apply to
 * the input only, so an item that is read isn't measured again.
 */
import { z } from "zod";
import { Id } from "../primitives.ts";
import { SCRATCHPAD_NOTES_MAX_LENGTH, SCRATCHPAD_TITLE_MAX_LENGTH } from "../text-limits.ts";

export const ScratchpadItemStatusSchema = z.enum(["open", "parked", "done"]);
export type ScratchpadItemStatus = z.infer<typeof ScratchpadItemStatusSchema>;

/** A piece of a bot's open work. */
export const ScratchpadItemSchema = z.object({
  id: Id,
  botId: Id,
  title: z.string(),
  status: ScratchpadItemStatusSchema,
  notes: z.string(),
  createdAt: z.string(),
  updatedAt: z.string(),
});
export type ScratchpadItem = z.infer<typeof ScratchpadItemSchema>;

/**
 * Only the bot and a title are required; the item then starts open with empty notes.
 */
export const CreateScratchpadItemInput = z.object({
  botId: Id,
  title: z.string().min(1).max(SCRATCHPAD_TITLE_MAX_LENGTH),
  status: ScratchpadItemStatusSchema.default("open"),
  notes: z.string().max(SCRATCHPAD_NOTES_MAX_LENGTH).default(""),
});
export type CreateScratchpadItemInput = z.infer<typeof CreateScratchpadItemInput>;
