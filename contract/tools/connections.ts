import { z } from "zod";
import { Id } from "../primitives.ts";

/** One account of the user at an outside app. */
export const ConnectionSchema = z.object({
  id: Id,
  /** The integration platform that holds the sign-in. */
  connectorId: z.string(),
  /** The `slug` of the app in the same connector's catalogue. */
  provider: z.string(),
  displayName: z.string(),
  status: z.enum(["pending", "connected", "revoked", "error"]),
  capabilities: z.array(z.string()),
  createdAt: z.string(),
});
export type Connection = z.infer<typeof ConnectionSchema>;

/** An app that can be connected. */
export const ConnectionCatalogItemSchema = z.object({
  connectorId: z.string(),
  slug: z.string(),
  name: z.string(),
  logo: z.string().nullable(),
  connected: z.boolean(),
  noAuth: z.boolean(),
});
export type ConnectionCatalogItem = z.infer<typeof ConnectionCatalogItemSchema>;

export const IntegrationProviderIdSchema = z.enum(["composio", "pipedream"]);
export type IntegrationProviderId = z.infer<typeof IntegrationProviderIdSchema>;

const Key = z.string().trim().min(1).max(16_384);
const AccountId = z.string().trim().min(1).max(512);

export const IntegrationProviderConfigSchema = z.discriminatedUnion("provider", [
  z.object({ provider: z.literal("composio"), apiKey: Key }),
  z.object({
    provider: z.literal("pipedream"),
    clientId: AccountId,
    clientSecret: Key,
    projectId: AccountId,
    environment: z.enum(["production", "development"]).default("production"),
  }),
]);
export type IntegrationProviderConfig = z.infer<typeof IntegrationProviderConfigSchema>;

export const IntegrationSetupStateSchema = z.object({
  canConfigure: z.boolean(),
  needsSetup: z.boolean(),
  /** The service's address in a browser. */
  webUrl: z.url(),
  providers: z.array(z.object({ id: IntegrationProviderIdSchema, configured: z.boolean() })),
});
export type IntegrationSetupState = z.infer<typeof IntegrationSetupStateSchema>;
