import { z } from "zod";
import { MESSAGE_REACTIONS } from "./reactions.ts";

/** Names anything in the service: a bot, a thread, a run, a user. */
export const Id = z.string().min(1);
export type Id = z.infer<typeof Id>;

export const IsoDate = z.iso.datetime({ offset: true });
export type IsoDate = z.infer<typeof IsoDate>;

/** The user on whose behalf the server carries out a procedure. */
export const ActorSchema = z.object({
  userId: Id,
  spaceId: Id,
  email: z.email(),
  isDeploymentOwner: z.boolean(),
});
export type Actor = z.infer<typeof ActorSchema>;

export const RunStatus = z.enum([
  "queued",
  "leased",
  "running",
  "waiting_input",
  "waiting_takeover",
  "completed",
  "failed",
  "cancelled",
]);
export type RunStatus = z.infer<typeof RunStatus>;

export const EffectStatus = z.enum(["intended", "completed", "failed", "ambiguous", "reconciled"]);
export type EffectStatus = z.infer<typeof EffectStatus>;

/** Whose memory a memory document belongs to. */
export const MemoryScope = z.enum(["bot", "user"]);
export type MemoryScope = z.infer<typeof MemoryScope>;

export const SandboxKind = z.enum([
  "docker",
  "managed-node",
  "e2b",
  "daytona",
  "createos",
  "boat",
  "railway",
  "kubernetes",
  "desktop",
  "fake",
]);
export type SandboxKind = z.infer<typeof SandboxKind>;

export const SettingsScopeSchema = z.enum(["account", "space"]);
export type SettingsScope = z.infer<typeof SettingsScopeSchema>;

/** Procedures for settings that exist for the account and for a space extend this. */
export const settingsScopeInput = z.object({ scope: SettingsScopeSchema.optional() });
export type SettingsScopeInput = z.infer<typeof settingsScopeInput>;

/** The groups of settings that a space can take over from the account. */
export const SpaceSettingSchema = z.enum(["models", "voice", "confirmations", "credentials"]);
export type SpaceSetting = z.infer<typeof SpaceSettingSchema>;

export const MessageReactionSchema = z.enum(MESSAGE_REACTIONS);
