import { z } from "zod";
import { ThinkingLevelSchema } from "../bots/bot.ts";

/** Whether the user enters a code on the provider's page or signs in there. */
export const ModelOAuthSignInModeSchema = z.enum(["device-code", "auth-url"]);
export type ModelOAuthSignInMode = z.infer<typeof ModelOAuthSignInModeSchema>;

const SignIn = z.object({
  loginId: z.string(),
  provider: z.string(),
  verificationUri: z
    .url()
    .refine((url) => url.startsWith("https://"), "Expected an HTTPS authorization URL"),
  expiresInSeconds: z.int().min(1),
});

/** A sign-in at a provider that has begun. */
export const ModelOAuthBeginSchema = z.discriminatedUnion("mode", [
  SignIn.extend({ mode: z.literal("device-code"), userCode: z.string().min(1) }),
  SignIn.extend({ mode: z.literal("auth-url") }),
]);
export type ModelOAuthBegin = z.infer<typeof ModelOAuthBeginSchema>;

/** A model that the deployment offers. */
export const ModelCatalogEntrySchema = z.object({
  provider: z.string(),
  providerName: z.string().optional(),
  id: z.string(),
  label: z.string(),
  billing: z.string(),
  /** A "decisions" model can only judge approvals. */
  protocol: z.enum(["chat", "decisions"]).optional(),
  recommended: z.boolean().optional(),
  /** The connections that serve the model; without the list, all of its provider. */
  credentialIds: z.array(z.string()).optional(),
  /** Served without a connection of the user's. */
  managed: z.boolean().optional(),
  auth: z.enum(["api-key", "oauth", "both"]).optional(),
  oauthLabel: z.string().optional(),
  authHint: z.string().optional(),
  subscription: z.boolean().optional(),
  signIn: ModelOAuthSignInModeSchema.optional(),
  reasoning: z.boolean().optional(),
  thinkingLevels: z.array(ThinkingLevelSchema).optional(),
  images: z.boolean().optional(),
  /** Stands for its provider and can't be chosen. */
  placeholder: z.boolean().optional(),
  catalogProbe: z.boolean().optional(),
  live: z.literal(true).optional(),
});
export type ModelCatalogEntry = z.infer<typeof ModelCatalogEntrySchema>;
