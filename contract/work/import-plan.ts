/*
 * Describes the plan made from an upload: the items found, sorted by kind, and the paths skipped
 * with a reason. The kinds share an id and a title, and the selection refers back to those ids.
 * Fields with a default may be left out by whoever builds a plan, but are present once it is
 * parsed.
 */
import { z } from "zod";
import { AgentImportSourceSchema, AgentImportStatusSchema } from "./agent-import.ts";

/**
 * An item can carry several of these at once, beside its single status.
 */
export const AgentImportWarningSchema = z.enum([
  "needs_setup",
  "bundled_files",
  "runs_code",
  "unsupported_command",
  "local_path",
  "dropped_settings",
  "changed_schedule",
]);
export type AgentImportWarning = z.infer<typeof AgentImportWarningSchema>;

/**
 * An instruction without a role counts as "working", so a persona has to be marked as one.
 */
export const AgentImportInstructionRoleSchema = z.enum(["persona", "working"]);
export type AgentImportInstructionRole = z.infer<typeof AgentImportInstructionRoleSchema>;

/** The selection names the items by their ids. */
const item = { id: z.string(), title: z.string() };
/** The unchanged file that the other agent ships. */
const stock = z.boolean().default(false);
/** The text looks as if it held a credential. */
const containsKey = z.boolean().optional();
/**
 * An item without warnings parses to an empty list, so readers needn't test for undefined.
 */
const warnings = z.array(AgentImportWarningSchema).default([]);
/**
 * Whoever builds an item has to set a status only when it isn't ready.
 */
const status = AgentImportStatusSchema.default({ kind: "ready" });

export const AgentImportInstructionSchema = z.object({
  ...item,
  content: z.string(),
  role: AgentImportInstructionRoleSchema.default("working"),
  stock,
  containsKey,
  /** The abilities of the other agent that the text speaks of. */
  mentions: z.array(z.string()).default([]),
});
export type AgentImportInstruction = z.infer<typeof AgentImportInstructionSchema>;

/**
 * Carries a path for either destination, so the choice between bot and space can be made after the
 * plan exists.
 */
export const AgentImportMemorySchema = z.object({
  ...item,
  content: z.string(),
  /** Where it goes in the bot's memory, and where in the space's. */
  path: z.string(),
  spacePath: z.string(),
  stock,
  containsKey,
});
export type AgentImportMemory = z.infer<typeof AgentImportMemorySchema>;

export const AgentImportSkillSchema = z.object({
  ...item,
  name: z.string(),
  description: z.string(),
  content: z.string(),
  warnings,
  status,
  containsKey,
});
export type AgentImportSkill = z.infer<typeof AgentImportSkillSchema>;

/**
 * Has its own status values and no default for them, unlike skills, servers and routines. A plan
 * holds one model at most: null says that there is none, and leaving the field out is refused.
 */
export const AgentImportModelSchema = z.object({
  ...item,
  provider: z.string(),
  providerName: z.string().optional(),
  modelId: z.string(),
  status: z.enum(["ready", "needs_key", "unknown"]),
});
export type AgentImportModel = z.infer<typeof AgentImportModelSchema>;

export const AgentImportMcpServerSchema = z.object({
  ...item,
  name: z.string(),
  content: z.string(),
  warnings,
  status,
});
export type AgentImportMcpServer = z.infer<typeof AgentImportMcpServerSchema>;

export const AgentImportRoutineSchema = z.object({
  ...item,
  content: z.string(),
  warnings,
  status,
});
export type AgentImportRoutine = z.infer<typeof AgentImportRoutineSchema>;

/** Says that there is a key; the key itself stays out of the plan. */
export const AgentImportApiKeySchema = z.object({ ...item, provider: z.string() });
export type AgentImportApiKey = z.infer<typeof AgentImportApiKeySchema>;

/**
 * Belongs to a path in the plan's skipped list; such an entry has no id, so a selection can't name
 * it.
 */
export const AgentImportSkipReasonSchema = z.enum([
  "runtime",
  "invalid_skill",
  "builtin",
  "unsupported",
  "connected",
  "invalid_file",
  "default",
]);
export type AgentImportSkipReason = z.infer<typeof AgentImportSkipReasonSchema>;

/** What an upload holds. */
export const AgentImportPlanSchema = z.object({
  source: AgentImportSourceSchema,
  suggestedName: z.string(),
  suggestedDescription: z.string().default(""),
  instructions: z.array(AgentImportInstructionSchema),
  memory: z.array(AgentImportMemorySchema),
  skills: z.array(AgentImportSkillSchema),
  model: AgentImportModelSchema.nullable(),
  mcpServers: z.array(AgentImportMcpServerSchema),
  routines: z.array(AgentImportRoutineSchema),
  apiKeys: z.array(AgentImportApiKeySchema),
  skipped: z.array(z.object({ path: z.string(), reason: AgentImportSkipReasonSchema })),
});
export type AgentImportPlan = z.infer<typeof AgentImportPlanSchema>;
