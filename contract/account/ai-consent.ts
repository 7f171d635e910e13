import { z } from "zod";
import { SettingsScopeSchema } from "../primitives.ts";

/** The version of the texts below. */
export const AI_DISCLOSURE_VERSION = "2026-09-14";

/** What an outside AI service receives data for. */
export const AiDataUseSchema = z.enum(["model", "voice", "memory"]);
export type AiDataUse = z.infer<typeof AiDataUseSchema>;

export const AI_DATA_DISCLOSURES: Record<AiDataUse, string> = {
  model:
    "Messages, chat history, bot instructions, memories, attachments, screenshots and connected-app content are sent to run your bots, including routines.",
  voice:
    "Your recordings are sent for transcription, and text you play is sent to generate speech.",
  memory:
    "Conversation summaries, memories, searches and bot and Space IDs are sent to store and recall context.",
};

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

/** With this message a call fails when the user declines. */
export const AI_CONSENT_REQUIRED = "Review AI data sharing in Account settings before continuing.";
