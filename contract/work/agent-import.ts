/*
 * Describes an import of an agent from another source: the state of its items, what is left to set
 * up and how it can be undone. Needs are the shared building block, used by the status of an item
 * and by the setup list. A client can then ask about providers, servers and routines by id and
 * gets an answer for each kind under the same field names. Undoing takes the bot and the import,
 * while the info tells beforehand what would be removed and what kept.
 */
import { z } from "zod";
import { Id } from "../primitives.ts";

/** What an imported item needs before it works. */
export const AgentImportNeedSchema = z.discriminatedUnion("kind", [
  z.object({ kind: z.literal("api_key"), provider: z.string() }),
  z.object({ kind: z.literal("credentials"), names: z.array(z.string()) }),
  z.object({ kind: z.literal("env"), names: z.array(z.string()) }),
  z.object({ kind: z.literal("program"), name: z.string() }),
  z.object({ kind: z.literal("local_paths") }),
  z.object({ kind: z.literal("requires"), names: z.array(z.string()) }),
  z.object({ kind: z.literal("turn_on") }),
  z.object({ kind: z.literal("bundled_files") }),
]);
/**
 * Check kind before reading on: names belongs to three of the kinds, and some carry nothing else.
 * An unknown kind fails the parse of whatever contains it.
 */
export type AgentImportNeed = z.infer<typeof AgentImportNeedSchema>;

/**
 * A needs_setup status must name at least one need; an item with none left has to be "ready"
 * instead.
 */
export const AgentImportStatusSchema = z.discriminatedUnion("kind", [
  z.object({ kind: z.literal("ready") }),
  z.object({ kind: z.literal("needs_setup"), needs: z.array(AgentImportNeedSchema).min(1) }),
  z.object({ kind: z.literal("needs_review"), reason: z.literal("runs_code") }),
  z.object({
    kind: z.literal("unsupported"),
    reason: z.enum(["unsupported_command", "not_in_catalog", "other_platform"]),
  }),
]);
export type AgentImportStatus = z.infer<typeof AgentImportStatusSchema>;

/** What still needs setting up, as the bot's thread lists it after an import. */
export const AgentImportSetupItemSchema = z.discriminatedUnion("kind", [
  z.object({
    kind: z.literal("model"),
    title: z.string(),
    provider: z.string(),
    providerName: z.string().optional(),
  }),
  z.object({
    kind: z.literal("mcp"),
    serverId: z.string(),
    name: z.string(),
    needs: z.array(AgentImportNeedSchema),
  }),
  z.object({ kind: z.literal("routine"), routineId: z.string(), name: z.string() }),
  z.object({
    kind: z.literal("skill"),
    name: z.string(),
    needs: z.array(AgentImportNeedSchema),
  }),
]);
/**
 * Here needs may be empty, unlike in a status. A skill has no id, and the state input has no list
 * for skills.
 */
export type AgentImportSetupItem = z.infer<typeof AgentImportSetupItemSchema>;

const botId = Id.max(100);
/**
 * An empty list passes, so a caller can ask about one kind and send the others empty.
 */
const ids = z.array(z.string().max(100)).max(200);

/**
 * All three lists are required, and an unknown key is an error here, not dropped as z.object would
 * do.
 */
export const AgentImportSetupStateInput = z.strictObject({
  botId,
  providers: z.array(z.string().max(100)).max(50),
  serverIds: ids,
  routineIds: ids,
});
export type AgentImportSetupStateInput = z.infer<typeof AgentImportSetupStateInput>;

/** Whether each item that was asked about is set up. */
export const AgentImportSetupStateSchema = z.object({
  providers: z.record(z.string(), z.boolean()),
  serverIds: z.record(z.string(), z.union([z.boolean(), z.literal("unverifiable")])),
  routineIds: z.record(z.string(), z.boolean()),
});
/**
 * Compare a server's entry with true: "unverifiable" is a non-empty string and would pass a plain
 * truth test.
 */
export type AgentImportSetupState = z.infer<typeof AgentImportSetupStateSchema>;

export const AgentImportSourceSchema = z.enum(["openclaw", "hermes", "document"]);
export type AgentImportSource = z.infer<typeof AgentImportSourceSchema>;

/**
 * Data without botMemory or routines still parses and gets empty lists; the other four must be
 * present.
 */
const importedItems = z.object({
  skills: z.array(z.string()),
  spaceMemory: z.array(z.string()),
  mcpServers: z.array(z.string()),
  apiKeys: z.array(z.string()),
  botMemory: z.array(z.string()).default([]),
  routines: z.array(z.string()).default([]),
});

/** An import that was made, and what undoing it would do. */
export const AgentImportInfoSchema = z.object({
  id: z.string(),
  source: AgentImportSourceSchema,
  createdAt: z.string(),
  remove: importedItems,
  keep: importedItems,
  /** The import went into a bot that was there before. */
  existingBot: z.boolean().default(false),
  instructions: z.enum(["restore", "keep"]).nullable().default(null),
  model: z.enum(["restore", "keep"]).nullable().default(null),
});
/**
 * The defaults fill in existingBot, instructions and model, so readers find false or null there,
 * never undefined.
 */
export type AgentImportInfo = z.infer<typeof AgentImportInfoSchema>;

export const AgentImportUndoInput = z.strictObject({ botId, importId: Id.max(100) });
export type AgentImportUndoInput = z.infer<typeof AgentImportUndoInput>;
