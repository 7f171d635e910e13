import { oc } from "@orpc/contract";
import { z } from "zod";
import { ThinkingLevelSchema } from "../bots/bot.ts";
import { ModelCatalogEntrySchema, ModelOAuthBeginSchema } from "../models/catalog.ts";
import {
  ModelConnectInputSchema,
  ModelConnectionLabelSchema,
  ModelConnectionTargetSchema,
  ModelCredentialSchema,
} from "../models/connections.ts";
import { ModelHeadersSchema } from "../models/headers.ts";
import {
  ModelBackupChoiceSchema,
  ModelBackupListSchema,
  ModelRoleSchema,
  ModelRoleUpdateSchema,
  ModelRoleViewSchema,
} from "../models/roles.ts";
import { Id, SettingsScopeSchema } from "../primitives.ts";
import { Ok } from "./targets.ts";

const RoleInput = z.object({
  role: ModelRoleSchema,
  expectedUserId: Id.optional(),
  scope: SettingsScopeSchema.optional(),
});

const ProbeOpenAiCompatibleInput = z.object({
  baseUrl: z.string(),
  credentialId: z.string().optional(),
  headers: ModelHeadersSchema.optional(),
  apiKey: z.string().optional(),
});

const ProbeCatalogInput = z.object({
  provider: z.string().trim().min(1),
  apiKey: z.string().trim().min(8),
});

const ProbedModels = z.object({ models: z.array(z.string()) });

const BeginOAuthInput = z.object({
  provider: z.string(),
  label: z.string().optional(),
  credentialId: ModelConnectionTargetSchema,
  modelId: z.string().optional(),
  thinkingLevel: ThinkingLevelSchema.nullish(),
  makeDefault: z.boolean().optional(),
  scope: SettingsScopeSchema.optional(),
  codePage: z.boolean().optional(),
});

const LoginTargetInput = z.object({ loginId: z.string() });

const OAuthProgress = z.discriminatedUnion("status", [
  z.object({ status: z.literal("pending") }),
  z.object({ status: z.literal("ready") }),
  z.object({ status: z.literal("error"), error: z.string() }),
]);

const SetDefaultInput = z.object({
  provider: z.string(),
  modelId: z.string(),
  thinkingLevel: ThinkingLevelSchema.nullish(),
});

const DisconnectInput = z.object({
  provider: z.string().trim().min(1),
  credentialId: Id.optional(),
});

export const models = {
  forRole: oc.input(RoleInput.omit({ scope: true })).output(z.array(ModelCatalogEntrySchema)),
  role: oc.input(RoleInput).output(ModelRoleViewSchema),
  setRole: oc.input(ModelRoleUpdateSchema.extend(RoleInput.shape)).output(ModelRoleViewSchema),
  list: oc.output(z.array(ModelCatalogEntrySchema)),
  credentials: oc.output(z.array(ModelCredentialSchema)),
  backups: oc.output(z.array(ModelBackupChoiceSchema)),
  setBackups: oc.input(ModelBackupListSchema).output(Ok),
  connect: oc.input(ModelConnectInputSchema).output(ModelCredentialSchema),
  probeOpenAiCompatible: oc.input(ProbeOpenAiCompatibleInput).output(ProbedModels),
  probeCatalog: oc.input(ProbeCatalogInput).output(ProbedModels),
  /**
   * A sign-in at a provider: begin, hand over the code where the provider shows one, ask
   * `completeOAuth` until it is no longer pending, then take the connection with `finishOAuth`.
   */
  beginOAuth: oc.input(BeginOAuthInput).output(ModelOAuthBeginSchema),
  submitOAuthCode: oc
    .input(LoginTargetInput.extend({ code: z.string().trim().min(1).max(8192) }))
    .output(Ok),
  completeOAuth: oc.input(LoginTargetInput).output(OAuthProgress),
  finishOAuth: oc.input(LoginTargetInput).output(ModelCredentialSchema),
  cancelOAuth: oc.input(LoginTargetInput).output(Ok),
  setDefault: oc.input(SetDefaultInput).output(Ok),
  rename: oc.input(z.object({ credentialId: Id, label: ModelConnectionLabelSchema })).output(Ok),
  disconnect: oc.input(DisconnectInput).output(Ok),
};
