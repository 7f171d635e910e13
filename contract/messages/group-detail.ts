import { z } from "zod";
import { GroupSchema } from "../bots/groups.ts";
import { ThreadMessageSchema } from "./message.ts";

/** In a file of its own: with the messages come the records of half the contract. */
export const GroupDetailSchema = GroupSchema.extend({
  messages: z.array(ThreadMessageSchema).optional(),
});
export type GroupDetail = z.infer<typeof GroupDetailSchema>;
