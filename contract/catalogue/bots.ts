/*
 * Declares the life of a bot from creation, import or duplication through changes and archiving to
 * removal. Calls that create or change a bot mostly answer with the bot itself, while archive,
 * restore, remove and reorder only acknowledge. An import can be previewed as a plan before it is
 * created, and has its own calls for setup state and undo.
 */
import { oc } from "@orpc/contract";
import { z } from "zod";
import { CreateBotInput, ReorderBotsInput, UpdateBotInput } from "../bots/bot-inputs.ts";
import { BotSchema, ComputerModeSchema } from "../bots/bot.ts";
import { Id } from "../primitives.ts";
import {
  AgentImportInfoSchema,
  AgentImportSetupStateInput,
  AgentImportSetupStateSchema,
  AgentImportUndoInput,
} from "../work/agent-import.ts";
import { AgentImportCreateInput, AgentImportPreviewInput } from "../work/import-inputs.ts";
import { AgentImportPlanSchema } from "../work/import-plan.ts";
import { BotTargetInput, Ok } from "./targets.ts";

/**
 * The expected text is required but may be empty: a caller who expects no instructions sends ""
 * instead of leaving the key out.
 */
const RestoreInstructionsInput = z.object({
  botId: Id,
  versionId: Id,
  expectedInstructions: z.string(),
  undo: z.boolean().optional(),
});

/**
 * The literal lets a reply pass only when the webhook is configured, so clients needn't handle
 * false.
 */
const WebhookSecret = z.object({
  secret: z.string(),
  path: z.string(),
  webhookConfigured: z.literal(true),
});

/**
 * Removal without deleteMemories reaches the handler as false, so losing memories takes an
 * explicit true.
 */
export const bots = {
  list: oc.output(z.array(BotSchema)),
  listArchived: oc.output(z.array(BotSchema)),
  get: oc.input(BotTargetInput).output(BotSchema),
  create: oc.input(CreateBotInput).output(BotSchema),
  importPreview: oc.input(AgentImportPreviewInput).output(AgentImportPlanSchema),
  importCreate: oc.input(AgentImportCreateInput).output(BotSchema),
  importInfo: oc.input(BotTargetInput).output(AgentImportInfoSchema.nullable()),
  importSetupState: oc.input(AgentImportSetupStateInput).output(AgentImportSetupStateSchema),
  importUndo: oc.input(AgentImportUndoInput).output(AgentImportInfoSchema),
  duplicate: oc.input(BotTargetInput).output(BotSchema),
  reorder: oc.input(ReorderBotsInput).output(Ok),
  update: oc.input(UpdateBotInput).output(BotSchema),
  restoreInstructions: oc.input(RestoreInstructionsInput).output(BotSchema),
  setComputer: oc.input(z.object({ botId: Id, mode: ComputerModeSchema })).output(BotSchema),
  archive: oc.input(BotTargetInput).output(Ok),
  restore: oc.input(BotTargetInput).output(Ok),
  remove: oc.input(z.object({ botId: Id, deleteMemories: z.boolean().default(false) })).output(Ok),
  rotateWebhookSecret: oc.input(BotTargetInput).output(WebhookSecret),
};
