/*
 * Fixes the shape of an exported bot: its profile, memory, routines, files and message history in
 * one object. `version` accepts only the number 1, so data marked with another version fails
 * instead of being misread. The lists must be present even when empty, and `exportedAt` is any
 * string, not checked as a date.
 */
import { z } from "zod";
import { BotAvatarSetSchema } from "../avatar.ts";
import { ThreadMessageSchema } from "../messages/message.ts";

/** One bot as a portable file. */
export const ExportManifestSchema = z.object({
  version: z.literal(1),
  exportedAt: z.string(),
  bot: z.object({
    name: z.string(),
    title: z.string(),
    description: z.string(),
    instructions: z.string(),
    color: z.string().optional(),
    avatarSet: BotAvatarSetSchema.optional(),
  }),
  memory: z.array(z.object({ path: z.string(), content: z.string() })),
  routines: z.array(
    z.object({
      name: z.string(),
      prompt: z.string(),
      crons: z.array(z.string()),
      timezone: z.string(),
    }),
  ),
  files: z.array(
    z.object({
      path: z.string(),
      /** Plain text where no encoding is named. */
      content: z.string(),
      encoding: z.literal("base64").optional(),
    }),
  ),
  history: z.array(ThreadMessageSchema),
});
export type ExportManifest = z.infer<typeof ExportManifestSchema>;
