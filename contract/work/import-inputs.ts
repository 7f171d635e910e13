/*
 * Defines what a client sends to preview an import and then to create it. Both inputs spread the
 * same upload fields, so files accepted by one are accepted by the other; creating adds the
 * destination, the bot's details and the selection. The objects are strict: an unknown field is an
 * error and isn't silently dropped.
 */
import { z } from "zod";
import { BotAvatarSetSchema, BotAvatarValueSchema } from "../avatar.ts";
import { ComputerModeSchema } from "../bots/bot.ts";
import { BOT_DESCRIPTION_MAX_LENGTH, BOT_NAME_MAX_LENGTH } from "../text-limits.ts";
import {
  AGENT_IMPORT_MAX_FILES,
  AGENT_IMPORT_MAX_PATH_LENGTH,
  AgentImportFilesSchema,
} from "./import-files.ts";

export const AgentImportMemoryDestinationSchema = z.enum(["bot", "space"]);
export type AgentImportMemoryDestination = z.infer<typeof AgentImportMemoryDestinationSchema>;

/**
 * Shared by all the lists of the selection, so a change to the limit applies to each kind of item.
 */
const itemId = z.string().min(1).max(320);
const itemIds = z.array(itemId).max(500);

/** What the user takes of a plan. */
export const AgentImportSelectionSchema = z.strictObject({
  instructions: itemIds,
  memory: z
    .array(z.strictObject({ id: itemId, destination: AgentImportMemoryDestinationSchema }))
    .max(500),
  skills: itemIds,
  model: z.boolean().default(false),
  mcpServers: itemIds.default([]),
  routines: itemIds.default([]),
  apiKeys: itemIds.default([]),
});
export type AgentImportSelection = z.infer<typeof AgentImportSelectionSchema>;

/**
 * Used for the keys of skillFiles as well as for the paths listed under them.
 */
const path = z.string().max(AGENT_IMPORT_MAX_PATH_LENGTH);

/**
 * A plain object of fields and not a schema, so that it can be spread into both strict objects
 * below.
 */
const upload = {
  files: AgentImportFilesSchema,
  includeSecrets: z.boolean().default(false),
  /** By the path of a SKILL.md: what else its folder holds. */
  skillFiles: z
    .record(path, z.array(path).max(200))
    .refine((skills) => Object.keys(skills).length <= AGENT_IMPORT_MAX_FILES, "Too many skills.")
    .default({}),
};

export const AgentImportPreviewInput = z.strictObject(upload);
export type AgentImportPreviewInput = z.infer<typeof AgentImportPreviewInput>;

/** The bot that receives the import. */
export const AgentImportDestinationSchema = z.discriminatedUnion("kind", [
  z.strictObject({ kind: z.literal("new") }),
  z.strictObject({
    kind: z.literal("existing"),
    botId: z.string().min(1).max(100),
    replaceInstructions: z.boolean().default(false),
    /** As the user last saw them. */
    expectedInstructions: z.string().optional(),
  }),
]);
export type AgentImportDestination = z.infer<typeof AgentImportDestinationSchema>;

/**
 * The keys and the name are trimmed before their length is measured, so spaces can't make up the
 * minimum. Without a destination the import goes to a new bot; the selection has no default and
 * must be sent.
 */
export const AgentImportCreateInput = z.strictObject({
  importKey: z.string().trim().min(8).max(100).optional(),
  spawnKey: z.string().trim().min(1).max(120).optional(),
  ...upload,
  destination: AgentImportDestinationSchema.default({ kind: "new" }),
  name: z.string().trim().min(1).max(BOT_NAME_MAX_LENGTH).optional(),
  description: z.string().trim().max(BOT_DESCRIPTION_MAX_LENGTH).default(""),
  computerMode: ComputerModeSchema.default("team"),
  color: BotAvatarValueSchema.optional(),
  avatarSet: BotAvatarSetSchema.optional(),
  selection: AgentImportSelectionSchema,
});
export type AgentImportCreateInput = z.infer<typeof AgentImportCreateInput>;
