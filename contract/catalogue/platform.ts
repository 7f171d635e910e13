import { oc } from "@orpc/contract";
import { z } from "zod";
import { UtcDateTime } from "../checks.ts";
import { StorageOversellPercent } from "../computers/node-fields.ts";
import { ComputeNodeSchema, NodeEnrollmentInputSchema } from "../computers/nodes.ts";
import { PlatformVoiceEntrySchema, PlatformVoiceInputSchema } from "../models/platform-voice.ts";
import {
  InviteCodeCreateInputSchema,
  InviteCodeSchema,
  PlatformAuditKindSchema,
  PlatformPermissionSchema,
  PlatformRoleSchema,
  PlatformUserRefSchema,
} from "../operator/console.ts";
import {
  PlatformModelCatalogSchema,
  PlatformModelCategoryInputSchema,
  PlatformModelCategoryRefSchema,
  PlatformModelDefaultInputSchema,
  PlatformModelFastResponseInputSchema,
  PlatformModelRoutingInputSchema,
} from "../operator/model-catalog.ts";
import {
  PlatformModelEntryInputSchema,
  PlatformModelInputSchema,
  PlatformModelViewSchema,
} from "../operator/platform-models.ts";
import {
  PlatformRequestCallSchema,
  PlatformRequestFilterSchema,
  PlatformRequestSchema,
} from "../operator/request-log.ts";
import {
  PlatformWebRequestContentSchema,
  PlatformWebRequestFilterSchema,
  PlatformWebRequestPageSchema,
  PlatformWebRequestSchema,
} from "../operator/web-requests.ts";
import { PlatformWebInputSchema, PlatformWebViewSchema } from "../operator/web-search.ts";
import { IntegrationProviderConfigSchema } from "../tools/connections.ts";
import { Ok } from "./targets.ts";

const LogId = z.string().min(1).max(100);
const LogTargetInput = z.object({ id: LogId });
const NodeTargetInput = z.object({ nodeId: z.string() });
const Saved = Ok.extend({ id: z.string() });

const WebRequestPage = PlatformWebRequestPageSchema.extend({
  items: z.array(PlatformWebRequestSchema.extend({ user: PlatformUserRefSchema })),
});

const SettingsInput = z.object({
  /** Whether a purge may destroy stored data. */
  destructivePurgeEnabled: z.boolean(),
  deletionPolicyVersion: z.string().min(1).nullable(),
});

const Settings = SettingsInput.extend({
  /** Whether the server runs as a managed platform. */
  enabled: z.boolean(),
  deletionPolicyVersion: z.string().nullable(),
});

const User = z.object({
  id: z.string(),
  name: z.string(),
  email: z.string(),
  createdAt: z.string(),
  role: PlatformRoleSchema.nullable(),
  suspended: z.boolean(),
});

const InvitesRequired = z.object({ required: z.boolean() });

const Node = ComputeNodeSchema.extend({
  computers: z
    .object({ assigned: z.int(), running: z.int(), booting: z.int() })
    .default({ assigned: 0, running: 0, booting: 0 }),
});

const Computer = z.object({
  id: z.string(),
  userId: z.string(),
  user: PlatformUserRefSchema,
  nodeId: z.string().nullable(),
  nodeName: z.string().nullable(),
  state: z.string(),
  workspaceGeneration: z.int(),
  activityAt: UtcDateTime.optional(),
  runningSince: UtcDateTime.nullish(),
});

const Incident = z.object({
  id: z.string(),
  kind: z.string(),
  state: z.string(),
  summary: z.string(),
  resourceId: z.string(),
});

const AuditFilter = z
  .object({
    resourceId: z.string().max(100).optional(),
    /** The last one of the page before. */
    beforeId: z.string().max(100).optional(),
    kind: PlatformAuditKindSchema.default("change"),
  })
  .default({ kind: "change" });

const AuditEntry = z.object({
  id: z.string(),
  actor: PlatformUserRefSchema,
  /** One of `PLATFORM_VIEW_ACTIONS` or `PLATFORM_CHANGE_ACTIONS`. */
  action: z.string(),
  resourceId: z.string(),
  /** To whom the resource belongs. */
  resourceUser: PlatformUserRefSchema,
  createdAt: z.string(),
});

/** The console of whoever operates a server. */
export const platform = {
  webConfiguration: oc.output(PlatformWebViewSchema),
  saveWebConfiguration: oc.input(PlatformWebInputSchema).output(Ok),
  webRequests: oc.input(PlatformWebRequestFilterSchema).output(WebRequestPage),
  webRequestContent: oc.input(LogTargetInput).output(PlatformWebRequestContentSchema),
  voice: oc.output(z.array(PlatformVoiceEntrySchema)),
  saveVoice: oc.input(PlatformVoiceInputSchema).output(Ok),
  /** Of whoever asks. */
  permissions: oc.output(z.array(PlatformPermissionSchema)),
  model: oc.output(PlatformModelViewSchema),
  models: oc.output(PlatformModelCatalogSchema),
  saveModelEntry: oc.input(PlatformModelEntryInputSchema).output(Saved),
  saveModelCategory: oc.input(PlatformModelCategoryInputSchema).output(Saved),
  deleteModelCategory: oc.input(PlatformModelCategoryRefSchema).output(Ok),
  setDefaultModelCategory: oc.input(PlatformModelCategoryRefSchema).output(Ok),
  saveModel: oc.input(PlatformModelInputSchema).output(Ok),
  saveModelRouting: oc.input(PlatformModelRoutingInputSchema).output(Ok),
  saveModelFastResponse: oc.input(PlatformModelFastResponseInputSchema).output(Ok),
  setDefaultModel: oc.input(PlatformModelDefaultInputSchema).output(Ok),
  settings: oc.output(Settings),
  saveSettings: oc.input(SettingsInput).output(Ok),
  cancelEnrollment: oc.input(NodeTargetInput).output(Ok),
  retryEnrollment: oc
    .input(NodeTargetInput.extend({ credential: NodeEnrollmentInputSchema.shape.credential }))
    .output(Ok),
  users: oc.output(z.array(User)),
  suspendUser: oc.input(z.object({ userId: z.string(), suspended: z.boolean() })).output(Ok),
  setRole: oc
    .input(z.object({ userId: z.string(), role: PlatformRoleSchema.nullable() }))
    .output(Ok),
  invites: {
    settings: oc.output(InvitesRequired),
    setRequired: oc.input(InvitesRequired).output(Ok),
    list: oc.output(z.array(InviteCodeSchema)),
    create: oc.input(InviteCodeCreateInputSchema).output(z.array(InviteCodeSchema)),
    revoke: oc.input(LogTargetInput).output(Ok),
  },
  nodes: oc.output(z.array(Node)),
  setNodeStorageOversell: oc
    .input(NodeTargetInput.extend({ percent: StorageOversellPercent }))
    .output(Ok),
  enrollNode: oc.input(NodeEnrollmentInputSchema).output(NodeTargetInput),
  drainNode: oc.input(NodeTargetInput).output(Ok),
  resumeNode: oc.input(NodeTargetInput).output(Ok),
  computers: oc.output(z.array(Computer)),
  incidents: oc.output(z.array(Incident)),
  acknowledgeIncident: oc.input(z.object({ id: z.string() })).output(Ok),
  requests: oc.input(PlatformRequestFilterSchema).output(z.array(PlatformRequestSchema)),
  requestCalls: oc.input(z.object({ runId: LogId })).output(z.array(PlatformRequestCallSchema)),
  audit: oc.input(AuditFilter).output(z.array(AuditEntry)),
  integrations: oc.input(IntegrationProviderConfigSchema).output(Ok),
};
