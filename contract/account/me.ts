import { z } from "zod";
import { AvatarStyleSchema } from "../bots/bot.ts";
import { Id } from "../primitives.ts";
import { NavLinkSchema } from "./nav-links.ts";

/** Where the computers of the bots run. */
export const ComputerHostSchema = z.enum(["docker", "this-mac"]);
export type ComputerHost = z.infer<typeof ComputerHostSchema>;

/** The signed-in account, with the switches of the deployment that change what a client offers. */
export const MeSchema = z.object({
  maxUploadSizeBytes: z.int().min(1).optional(),
  ticketBoardEnabled: z.boolean(),
  phoneCallsEnabled: z.boolean().default(false),
  navLinks: z.array(NavLinkSchema).default([]),
  userId: Id,
  email: z.email(),
  name: z.string(),
  /** The space of the request, else the default one. */
  spaceId: Id,
  isDeploymentOwner: z.boolean(),
  /** No model is usable yet: the user has to connect one. */
  needsModel: z.boolean(),
  defaultProvider: z.string().nullable(),
  defaultModel: z.string().nullable(),
  /** The model provider for which the server has credentials of its own, and where from. */
  hostCredentialProvider: z.string().nullable(),
  hostCredentialSource: z.string().nullable(),
  computerHost: ComputerHostSchema.nullable(),
  canChooseHostComputer: z.boolean(),
  sandboxProvider: z.string(),
  /** Tool servers that are started as local commands may be configured. */
  mcpStdioEnabled: z.boolean().default(false),
  avatarStyle: AvatarStyleSchema,
  timezone: z.string().nullish(),
  /** The deployment is the managed hosted service, whose own voice clients then use. */
  commercialMode: z.boolean().optional(),
  needsSignupSurvey: z.boolean().optional(),
  paymentWalletProvider: z.object({ id: z.string(), name: z.string() }).nullish(),
});
export type Me = z.infer<typeof MeSchema>;

export const DeploymentSettingsSchema = z.object({
  ownerUserId: Id.nullable(),
  signupsEnabled: z.boolean(),
  /** E-mail addresses, or domains such as "@example.com". Empty lets anyone sign up. */
  signupAllowlist: z.array(z.string()),
  hasDeploymentModelCredential: z.boolean(),
  defaultProvider: z.string().nullable(),
  defaultModel: z.string().nullable(),
  computerHost: ComputerHostSchema.nullable(),
  canChooseHostComputer: z.boolean(),
  sandboxProvider: z.string(),
});
export type DeploymentSettings = z.infer<typeof DeploymentSettingsSchema>;
