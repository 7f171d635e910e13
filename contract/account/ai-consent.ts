import { z } from "zod";
import { SettingsScopeSchema } from "../primitives.ts";

/** What an outside AI service receives data for. */
export const AiDataUseSchema = z.enum(["model", "voice", "memory"]);
export type AiDataUse = z.infer<typeof AiDataUseSchema>;

/** Which recipients an action that is about to happen needs. */
export const AiConsentQuerySchema = z
  .object({
    botId: z.string().optional(),
    groupId: z.string().optional(),
    routineId: z.string().optional(),
    uses: z.array(AiDataUseSchema).optional(),
    settingsScope: SettingsScopeSchema.optional(),
  })
  .default({});
export type AiConsentQuery = z.infer<typeof AiConsentQuerySchema>;

/** An outside AI service that receives data of the user. */
export const AiRecipientSchema = z.object({
  key: z.string(),
  name: z.string(),
  use: AiDataUseSchema,
  detail: z.string(),
  privacyUrl: z.url().optional(),
  allowed: z.boolean(),
});
export type AiRecipient = z.infer<typeof AiRecipientSchema>;

export const AiConsentStatusSchema = z.object({
  /** "aiConsent/allow" sends these two back, so that an answer can't count for other texts. */
  scope: z.string(),
  version: z.string(),
  recipients: z.array(AiRecipientSchema),
  /** The service's own policy. */
  privacyUrl: z.url().optional(),
});
export type AiConsentStatus = z.infer<typeof AiConsentStatusSchema>;
