import { z } from "zod";
import { VoiceModeSchema } from "./voice-stream.ts";

/** The deployment's own voice service, as its operator sets it up for each mode. */

const Name = z.string().trim().min(1).max(200);

export const PlatformVoiceConfigurationSchema = z.object({
  enabled: z.boolean(),
  provider: z.literal("bailian"),
  endpoint: z.string().trim().min(1).max(2048),
  modelId: Name,
  /** Recognises speech. */
  asrModelId: Name.optional(),
  /** Speaks. */
  ttsModelId: Name.optional(),
  replySource: z.literal("bot").optional(),
  voice: Name,
  /** By what the end of the user's turn is noticed. */
  turnDetection: z.enum(["semantic", "activity"]),
  polish: z.boolean(),
});
export type PlatformVoiceConfiguration = z.infer<typeof PlatformVoiceConfigurationSchema>;

export const PlatformVoiceEntrySchema = z.object({
  mode: VoiceModeSchema,
  version: z.int().min(0),
  hasKey: z.boolean(),
  configuration: PlatformVoiceConfigurationSchema,
});
export type PlatformVoiceEntry = z.infer<typeof PlatformVoiceEntrySchema>;

export const PlatformVoiceInputSchema = z.object({
  mode: VoiceModeSchema,
  configuration: PlatformVoiceConfigurationSchema,
  /** The version that the change was based on. */
  expectedVersion: z.int().min(0),
  /** Without one, the stored key stays. */
  apiKey: z.string().trim().max(4096).optional(),
});
export type PlatformVoiceInput = z.infer<typeof PlatformVoiceInputSchema>;

export const PlatformVoiceStatusSchema = z.object({
  managed: z.boolean(),
  realtime: z.boolean(),
  transcription: z.boolean(),
});
export type PlatformVoiceStatus = z.infer<typeof PlatformVoiceStatusSchema>;
