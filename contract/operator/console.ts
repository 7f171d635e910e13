import { z } from "zod";

/** How the console names a user; null where nobody can be named. */
export const PlatformUserRefSchema = z.object({ name: z.string(), email: z.string() }).nullable();
export type PlatformUserRef = z.infer<typeof PlatformUserRefSchema>;

export const PlatformRoleSchema = z.enum(["administrator", "operator", "support"]);
export type PlatformRole = z.infer<typeof PlatformRoleSchema>;

export const PlatformPermissionSchema = z.enum([
  "users.read",
  "users.manage",
  "nodes.read",
  "nodes.manage",
  "models.manage",
  "integrations.manage",
  "requests.read",
  "requests.content",
  "operations.manage",
  "roles.manage",
]);
export type PlatformPermission = z.infer<typeof PlatformPermissionSchema>;

/** What the audit log calls the looking at things, and below the changing of them. */
export const PLATFORM_VIEW_ACTIONS = [
  "audit.list",
  "commercial.settings.read",
  "computers.list",
  "incidents.list",
  "invites.list",
  "invites.settings.read",
  "model.read",
  "models.read",
  "nodes.list",
  "requests.calls",
  "requests.list",
  "users.list",
  "voice.read",
  "web.configuration.read",
  "web.request.content",
  "web.requests.list",
] as const;

export const PLATFORM_CHANGE_ACTIONS = [
  "commercial.settings.save",
  "incidents.acknowledge",
  "integrations.save",
  "invites.create",
  "invites.required.set",
  "invites.revoke",
  "model.default.set",
  "model.category.save",
  "model.category.delete",
  "model.category.default.set",
  "model.fast-response.save",
  "model.routing.save",
  "model.save",
  "nodes.cancel",
  "nodes.drain",
  "nodes.enroll",
  "nodes.resume",
  "nodes.retry",
  "nodes.storage-oversell",
  "roles.bootstrap",
  "roles.set",
  "users.suspend",
  "voice.save",
  "web.configuration.save",
] as const;

export const PlatformAuditKindSchema = z.enum(["change", "view", "all"]);
export type PlatformAuditKind = z.infer<typeof PlatformAuditKindSchema>;

/** The sum over all model calls of one request. */
export const PlatformRequestUsageSchema = z.object({
  inputTokens: z.number(),
  outputTokens: z.number(),
  cacheReadTokens: z.number(),
  cacheWriteTokens: z.number(),
  totalTokens: z.number(),
  calls: z.number(),
  /** What the choice of the model took. */
  routing: z.object({ inputTokens: z.number(), outputTokens: z.number() }).nullish(),
});
export type PlatformRequestUsage = z.infer<typeof PlatformRequestUsageSchema>;

/** On servers that ask for one, a new user signs up with such a code. */
export const InviteCodeSchema = z.object({
  id: z.string(),
  code: z.string(),
  uses: z.int(),
  maxUses: z.int(),
  redemptions: z.int(),
  expiresAt: z.string().nullable(),
  note: z.string().nullable(),
  status: z.enum(["active", "exhausted", "revoked", "expired"]),
  createdAt: z.string(),
  redeemedBy: z
    .array(
      z.object({
        user: z.object({ name: z.string(), email: z.string() }),
        redeemedAt: z.string(),
      }),
    )
    .default([]),
});
export type InviteCode = z.infer<typeof InviteCodeSchema>;

export const InviteCodeCreateInputSchema = z.object({
  /** How many codes are made. */
  count: z.int().min(1).max(100),
  maxUses: z.int().min(1).max(1000),
  expiresInDays: z.int().min(1).max(3650).optional(),
  note: z.string().trim().max(200).optional(),
});
export type InviteCodeCreateInput = z.infer<typeof InviteCodeCreateInputSchema>;

export const PLATFORM_MANAGED_CONFIGURATION_MESSAGE = "此配置由平台管理";
