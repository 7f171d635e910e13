/*
 * Describes the message blocks that ask the user for something, each told apart by a literal
 * `kind` and holding the request together with its state, where it has one. AskBlock is the
 * widest: its optional fields serve questions, secrets, logins, approvals and instruction changes,
 * and nothing here ties them to one another, so a reader has to cope with any mix. Its last step
 * leaves out the `approval` key when there is no value, so a parsed block never holds that key set
 * to undefined.
 */
import { z } from "zod";
import { absentWhenInvalid } from "../checks.ts";
import { Id } from "../primitives.ts";
import { LoginFieldLabels } from "../tools/logins.ts";
import { McpTransportSchema } from "../tools/mcp-servers.ts";
import { botSecretDestinationSchema } from "../tools/secrets.ts";
import { AgentImportSetupItemSchema } from "../work/agent-import.ts";
import { SkillPlaybookSchema } from "../work/skills.ts";
import { StoredToolCallRef } from "./tool-refs.ts";

export const ASK_APPROVAL_VALUE_MAX_LENGTH = 200;
/**
 * Bounds the `site` of an approval; the `site` that stands directly in AskBlock is plain text
 * without this limit.
 */
export const ASK_APPROVAL_SITE_MAX_LENGTH = 253;

/**
 * Shared by `target`, `name` and `subject`. A longer text is refused, not cut: 200 characters pass
 * and 201 fail, so whoever builds an approval has to shorten the text first. Length is counted in
 * UTF-16 units, in which an emoji can take two or more.
 */
const approvalValue = z.string().max(ASK_APPROVAL_VALUE_MAX_LENGTH).optional();

/** What an approval request asks to allow. */
export const AskApproval = z.object({
  kind: z.enum([
    "tool",
    "site",
    "user_computer",
    "create_space",
    "delete_bot",
    "archive_bot",
    "agent_connection_approve",
    "agent_connection_decline",
    "fleet_create_group",
    "fleet_update_group",
    "fleet_set_model",
    "fleet_schedule_routine",
    "fleet_set_instructions",
  ]),
  tool: StoredToolCallRef.optional(),
  /** How many actions the call of the tool makes. */
  actionCount: z.int().min(1).optional(),
  /** What the tool acts on. */
  target: approvalValue,
  /** The host to be reached. */
  site: z.string().max(ASK_APPROVAL_SITE_MAX_LENGTH).optional(),
  /** The bot, space, group or agent that the action concerns. */
  name: approvalValue,
  /** What a routine is scheduled for. */
  subject: approvalValue,
  allowScope: z.enum(["once", "chat"]).optional(),
});
export type AskApproval = z.infer<typeof AskApproval>;

/**
 * AskBlock doesn't tie this to `input`, so a purpose alone doesn't prove that the input is a
 * secret one.
 */
export const SecretAskPurpose = z.enum(["otp", "password", "api_key"]);
export type SecretAskPurpose = z.infer<typeof SecretAskPurpose>;

/** A question, or a request for a secret, a login, an approval or new instructions. */
export const AskBlock = z
  .object({
    kind: z.literal("ask"),
    text: z.string(),
    approvalEffectId: Id.optional(),
    approval: absentWhenInvalid(AskApproval),
    instructionUpdate: z
      .object({
        botId: Id,
        before: z.string(),
        after: z.string(),
        reason: z.string(),
        /** The saved version that takes the change back. */
        undoVersionId: Id.optional(),
      })
      .optional(),
    detail: z.string().optional(),
    detailFormat: z.enum(["text", "code"]).optional(),
    input: z.enum(["text", "secret"]).optional(),
    purpose: SecretAskPurpose.optional(),
    credential: botSecretDestinationSchema({ allowPrivateHttpOrigin: true }).optional(),
    loginFields: LoginFieldLabels.optional(),
    site: z.string().optional(),
    status: z.enum(["pending", "answered"]).optional(),
    answer: z.string().optional(),
    dismissed: z.literal(true).optional(),
    actions: z
      .array(
        z.object({
          /** "allow", "always" or "deny" for approvals. */
          id: z.string(),
          label: z.string(),
          outcome: z.enum(["created", "cancelled"]).optional(),
        }),
      )
      .optional(),
  })
  .overwrite(({ approval, ...ask }) => (approval ? { ...ask, approval } : ask));

/**
 * The schema doesn't compare `answerId` with the ids in `options`, and an empty list passes too,
 * so a lookup of the chosen option has to allow for no match.
 */
export const ChoiceBlock = z.object({
  kind: z.literal("choice"),
  question: z.string(),
  subtitle: z.string().optional(),
  options: z.array(z.object({ id: z.string(), letter: z.string(), label: z.string() })),
  answerId: z.string().optional(),
});

/**
 * `logo` has to be given, as null when there is none, while `connectorId` may be left out
 * altogether.
 */
export const AppConnectBlock = z.object({
  kind: z.literal("app_connect"),
  connectorId: z.string().optional(),
  provider: z.string(),
  name: z.string(),
  description: z.string(),
  logo: z.string().nullable(),
  status: z.enum(["pending", "connected"]),
});

export const ConnectBlock = z.object({
  kind: z.literal("connect"),
  name: z.string(),
  initial: z.string(),
  color: z.string(),
  status: z.enum(["pending", "connected"]),
});

/**
 * `expiresAt` is accepted as any string, so parsing it as a date can still fail later.
 * `durationSeconds` takes whole numbers from 0 and isn't tied to a status.
 */
export const CallRequestBlock = z.object({
  kind: z.literal("call_request"),
  callId: z.string(),
  reason: z.string(),
  opening: z.string(),
  status: z.enum(["ringing", "answered", "declined", "missed"]),
  expiresAt: z.string(),
  durationSeconds: z.int().min(0).optional(),
});

/**
 * The id and the playbook are required in both states, so even a draft has to satisfy
 * SkillPlaybookSchema.
 */
export const SkillDraftBlock = z.object({
  kind: z.literal("skill_draft"),
  skillId: Id,
  name: z.string(),
  goal: z.string(),
  playbook: SkillPlaybookSchema,
  status: z.enum(["draft", "saved"]),
});

/**
 * A missing `status` reads as "pending", so it is optional in the input but always there after
 * parsing. `endpoint` must be present, though it may be null whatever the transport.
 */
export const McpApprovalBlock = z.object({
  kind: z.literal("mcp_approval"),
  name: z.string(),
  serverId: Id,
  transport: McpTransportSchema,
  endpoint: z.string().nullable(),
  needsOAuth: z.boolean(),
  status: z.enum(["pending", "connected", "dismissed"]).default("pending"),
});

/**
 * `undone` may be absent as well as false, so test it for true and not for presence.
 */
export const ImportSetupBlock = z.object({
  kind: z.literal("import_setup"),
  items: z.array(AgentImportSetupItemSchema),
  undone: z.boolean().optional(),
});
