import { z } from "zod";
import { MentionTargetSchema } from "#contract/catalogue/send-input.ts";

const PlanSchema = z.object({
  trimmed: z.string(),
  routineIds: z.array(z.string()),
  rerouteGroupId: z.string().nullable(),
  rerouteGroupName: z.string().nullable(),
  mentionPayload: z.array(MentionTargetSchema),
  shouldSend: z.boolean(),
  shouldOpenGroup: z.boolean(),
  shouldRunRoutines: z.boolean(),
  isNoOp: z.boolean(),
});

const PayloadSchema = z.object({
  originThreadKey: z.string(),
  displayText: z.string(),
  replyPreview: z.string().nullish(),
  initialBotTarget: z.string().optional(),
  botTarget: z.string().optional(),
  groupTarget: z.string().optional(),
  reroutedToGroup: z.boolean(),
  plan: PlanSchema,
  attachments: z.array(z.object({ id: z.string(), name: z.string(), mimeType: z.string() })),
  replyTargetId: z.string().optional(),
  replyQuote: z.string().nullish(),
});

/** A message as it lies on the disk: without the content of its files, which lie beside it. */
export const StoredSendSchema = z.object({
  payload: PayloadSchema,
  /** It names a folder. */
  clientNonce: z.string().regex(/^[A-Za-z0-9_-]{1,200}$/),
  artifactIds: z.array(z.tuple([z.string(), z.string()])),
  imageHandling: z.enum(["confirm", "file"]).optional(),
  state: z.enum(["queued", "failed", "refused"]),
  session: z.number(),
  apiBase: z.string(),
  spaceId: z.string().nullable(),
  userId: z.string(),
  cacheSession: z.string(),
  generation: z.number(),
  error: z.string().optional(),
  imageConfirmation: z.boolean().optional(),
  missing: z.array(z.string()).readonly().optional(),
});
export type StoredSend = z.infer<typeof StoredSendSchema>;
