/*
 * Wraps the avatar sets and the avatar text check as zod schemas that other schemas can include as
 * fields.
 */
import { z } from "zod";
import { BOT_AVATAR_SETS, BOT_AVATAR_VALUE_MAX_LENGTH, isBotAvatarValue } from "./avatar-value.ts";

export const BotAvatarSetSchema = z.enum(BOT_AVATAR_SETS);

export const BotAvatarValueSchema = z
  .string()
  .min(1)
  .max(BOT_AVATAR_VALUE_MAX_LENGTH)
  .refine(isBotAvatarValue, "Invalid bot avatar");
export type BotAvatarValue = z.infer<typeof BotAvatarValueSchema>;
