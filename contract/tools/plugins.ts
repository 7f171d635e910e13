import { z } from "zod";

/** What can be installed on its own; "connector" stands for the plugin's MCP servers. */
export const PluginPartSchema = z.enum(["connector", "skills"]);
export type PluginPart = z.infer<typeof PluginPartSchema>;

export const PluginPreviewSkillSchema = z.object({
  name: z.string(),
  description: z.string(),
  files: z.array(z.string()).optional(),
});
export type PluginPreviewSkill = z.infer<typeof PluginPreviewSkillSchema>;

export const PluginPreviewMcpServerSchema = z.object({
  name: z.string(),
  transport: z.enum(["streamable_http", "sse"]),
  endpoint: z.string(),
  staticHeaderKeys: z.array(z.string()),
});
export type PluginPreviewMcpServer = z.infer<typeof PluginPreviewMcpServerSchema>;

/** A part of the plugin that is not taken. */
export const PluginPreviewSkippedSchema = z.object({
  kind: z.enum([
    "mcp_stdio",
    "mcp_invalid",
    "skill_invalid",
    "editor_only",
    "unsupported_transport",
    "unsupported_field",
  ]),
  name: z.string(),
  reason: z.string(),
});
export type PluginPreviewSkipped = z.infer<typeof PluginPreviewSkippedSchema>;

export const PluginPreviewSchema = z.object({
  format: z.enum(["agent-plugins", "cursor", "grok"]),
  name: z.string(),
  version: z.string().nullable(),
  description: z.string(),
  author: z.string().nullable(),
  homepage: z.string().nullable(),
  repository: z.string().nullable(),
  license: z.string().nullable(),
  keywords: z.array(z.string()),
  /** The revision that was read. */
  resolvedSha: z.string().regex(/^[a-f0-9]{40}$/),
  /** The source at that revision: what an install uses. */
  pinnedSource: z.string().optional(),
  /** The `source` of an install of this plugin. */
  installedSource: z.string().optional(),
  digest: z.string().regex(/^sha256:[a-f0-9]{64}$/),
  skills: z.array(PluginPreviewSkillSchema),
  mcpServers: z.array(PluginPreviewMcpServerSchema),
  skipped: z.array(PluginPreviewSkippedSchema),
});
export type PluginPreview = z.infer<typeof PluginPreviewSchema>;

export const PluginMarketplaceEntrySchema = z.object({
  id: z.string(),
  name: z.string(),
  displayName: z.string(),
  description: z.string(),
  keywords: z.array(z.string()),
  category: z.string().nullable(),
  logo: z.string().nullable(),
  homepage: z.string().nullable(),
  /** Of the service that the plugin serves; some come with a scheme and a path. */
  domains: z.array(z.string()),
  registry: z.string(),
  source: z.string(),
  installedSource: z.string(),
  hasConnector: z.boolean(),
  skillCount: z.int().min(0),
});
export type PluginMarketplaceEntry = z.infer<typeof PluginMarketplaceEntrySchema>;

export const PluginMarketplaceCatalogSchema = z.object({
  entries: z.array(PluginMarketplaceEntrySchema),
  /** Those that failed to answer: the catalogue is then not complete. */
  unavailableRegistries: z.array(z.string()),
  skippedEntries: z.int().min(0),
});
export type PluginMarketplaceCatalog = z.infer<typeof PluginMarketplaceCatalogSchema>;
