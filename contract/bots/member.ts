import { z } from "zod";
import { BotAvatarSetSchema } from "../avatar.ts";
import { Id } from "../primitives.ts";

/** A bot as a member of a group or of a thread. */
export const GroupMemberSchema = z.object({
  botId: Id,
  name: z.string(),
  /** The bot's avatar value. */
  color: z.string(),
  avatarSet: BotAvatarSetSchema.optional(),
  /** The state of its current run. */
  status: z.string().optional(),
});
export type GroupMember = z.infer<typeof GroupMemberSchema>;
