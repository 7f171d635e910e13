import { z } from "zod";
import { Id } from "../primitives.ts";

/** What procedures answer that have nothing to report. */
export const Ok = z.object({ ok: z.literal(true) });
export type Ok = z.infer<typeof Ok>;

/** Given again with a repeated call, so that the server does the work only once. */
export const ClientNonce = z.string().min(1).max(200);

export const BotTargetInput = z.object({ botId: Id });
export type BotTargetInput = z.infer<typeof BotTargetInput>;

export const GroupTargetInput = z.object({ groupId: Id });
export type GroupTargetInput = z.infer<typeof GroupTargetInput>;

/** One thread: the chat with a bot or a group chat. Whatever extends it keeps the check. */
export const ChatTargetInput = z
  .object({ botId: Id.optional(), groupId: Id.optional() })
  .refine(({ botId, groupId }) => (botId === undefined) !== (groupId === undefined), {
    path: ["botId"],
    error: "Provide exactly one of botId or groupId",
  });
export type ChatTargetInput = z.infer<typeof ChatTargetInput>;
