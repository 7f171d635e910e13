/*
 * Declares how consent is queried, given and withdrawn. Each call answers with the same status
 * schema, so a client can replace its state from the reply to a change.
 */
import { oc } from "@orpc/contract";
import { z } from "zod";
import { AiConsentQuerySchema, AiConsentStatusSchema } from "../account/ai-consent.ts";
import { SettingsScopeSchema } from "../primitives.ts";

/**
 * An empty key list is refused, so an accepted call names at least one.
 */
const AllowInput = z.object({
  scope: z.string(),
  version: z.string(),
  keys: z.array(z.string()).min(1).max(200),
  settingsScope: SettingsScopeSchema.optional(),
});

/** The user's leave to send data to outside AI services. */
export const aiConsent = {
  status: oc.input(AiConsentQuerySchema).output(AiConsentStatusSchema),
  allow: oc.input(AllowInput).output(AiConsentStatusSchema),
  revoke: oc.input(z.object({ key: z.string().nullable() })).output(AiConsentStatusSchema),
};
