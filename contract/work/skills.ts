/*
 * Defines skills as documents, the inputs that create and change them, and skills taught by
 * demonstration. Create and update share the same optional text fields but differ in their final
 * rule: creating needs enough text for a whole skill, updating needs only one field. A taught
 * skill keeps its playbook together with the recording of the demonstration.
 */
import { z } from "zod";
import { Id } from "../primitives.ts";
import { TeachRecordingSchema } from "./teach-recordings.ts";

/** In which spaces an item of the user's account can be used. */
export const SpaceAvailabilitySchema = z.object({
  allSpaces: z.boolean(),
  spaceIds: z.array(Id).min(1),
});
export type SpaceAvailability = z.infer<typeof SpaceAvailabilitySchema>;

/**
 * Tells which kind of thing an account item's id refers to.
 */
export const AvailabilityKindSchema = z.enum(["skill", "mcpServer", "install"]);
export type AvailabilityKind = z.infer<typeof AvailabilityKindSchema>;

export const AccountItemSchema = z.object({
  kind: AvailabilityKindSchema,
  id: Id,
  name: z.string(),
  availability: SpaceAvailabilitySchema,
});
export type AccountItem = z.infer<typeof AccountItemSchema>;

export const AgentSkillSourceSchema = z.enum(["user", "builtin", "plugin"]);
export type AgentSkillSource = z.infer<typeof AgentSkillSourceSchema>;

/** A document that a bot loads when a task calls for it. */
export const AgentSkillSchema = z.object({
  id: Id,
  name: z.string(),
  description: z.string(),
  /** The whole SKILL.md, front matter included. */
  content: z.string(),
  source: AgentSkillSourceSchema,
  readOnly: z.boolean(),
  availability: SpaceAvailabilitySchema.optional(),
  createdAt: z.string(),
  updatedAt: z.string(),
});
export type AgentSkill = z.infer<typeof AgentSkillSchema>;

/**
 * Leaves out content and the timestamps, so a list of skills doesn't carry up to a whole document
 * for each entry.
 */
export const AgentSkillCatalogEntrySchema = AgentSkillSchema.pick({
  id: true,
  name: true,
  description: true,
  source: true,
  readOnly: true,
  availability: true,
});
export type AgentSkillCatalogEntry = z.infer<typeof AgentSkillCatalogEntrySchema>;

/**
 * All optional here; which of them must be present is decided by the schemas below.
 */
const texts = z.object({
  /** A whole SKILL.md; the other fields are its parts. */
  content: z.string().min(1).max(100_000).optional(),
  name: z.string().min(1).max(80).optional(),
  description: z.string().min(1).max(2000).optional(),
  body: z.string().max(100_000).optional(),
});

/**
 * Accepts either a whole document or a name with a description. Blank text doesn't count: a
 * description of " " meets the minimum length of 1 but is refused here. Trimming serves the test
 * only, and the text itself is kept as sent.
 */
export const CreateAgentSkillInput = texts.refine(
  ({ content, name, description }) =>
    Boolean(content?.trim()) || (Boolean(name?.trim()) && Boolean(description?.trim())),
  {
    path: ["content"],
    message: "Provide content (SKILL.md) or name + description (+ optional body)",
  },
);
export type CreateAgentSkillInput = z.infer<typeof CreateAgentSkillInput>;

/**
 * Builds on the plain fields, so the rule for creating doesn't apply. Comparing with undefined
 * lets an empty body through as a change; a truthiness test would refuse it.
 */
export const UpdateAgentSkillInput = z
  .object({ skillId: Id, ...texts.shape })
  .refine(
    ({ content, name, description, body }) =>
      [content, name, description, body].some((text) => text !== undefined),
    { path: ["content"], message: "Provide at least one field to update" },
  );
export type UpdateAgentSkillInput = z.infer<typeof UpdateAgentSkillInput>;

/** The user shows a task, a playbook is drafted from it, and the user saves that. */
export const TaughtSkillStatusSchema = z.enum(["recording", "drafting", "draft", "saved"]);
export type TaughtSkillStatus = z.infer<typeof TaughtSkillStatusSchema>;

export const SkillPlaybookSchema = z.object({
  whenToUse: z.string(),
  inputs: z.array(z.string()),
  steps: z.array(z.string()),
  howToCheck: z.string(),
  whatToReturn: z.string(),
  approvalBoundaries: z.string(),
  failureHandling: z.string(),
});
export type SkillPlaybook = z.infer<typeof SkillPlaybookSchema>;

/**
 * The playbook and the recording are required in every status, so they need a value, if only with
 * empty texts and lists, while recording is still going on.
 */
export const TaughtSkillSchema = z.object({
  id: Id,
  botId: Id,
  name: z.string(),
  goal: z.string(),
  status: TaughtSkillStatusSchema,
  playbook: SkillPlaybookSchema,
  recording: TeachRecordingSchema,
  startedAt: z.string().nullable(),
  expiresAt: z.string().nullable(),
  stoppedAt: z.string().nullable(),
  createdAt: z.string(),
  updatedAt: z.string(),
});
export type TaughtSkill = z.infer<typeof TaughtSkillSchema>;
