/*
 * Declares the search for capabilities, their installation and their removal. A plugin can be
 * previewed by its source first and its parts changed later by the install's id. That change
 * accepts an empty list of parts and may answer with a null install.
 */
import { oc } from "@orpc/contract";
import { z } from "zod";
import { Id } from "../primitives.ts";
import { CAPABILITY_NAME_MAX_LENGTH, CAPABILITY_SOURCE_MAX_LENGTH } from "../text-limits.ts";
import { CapabilityInstallSchema, IntegrationCatalogResultSchema } from "../tools/capabilities.ts";
import { PluginPartSchema, PluginPreviewSchema } from "../tools/plugins.ts";
import { Ok } from "./targets.ts";

/**
 * Trimming comes before the limit of 253, so outer spaces don't count. An empty object becomes an
 * empty query with the public catalogue off.
 */
const CatalogSearchInput = z.object({
  query: z.string().trim().max(253).default(""),
  usePublicCatalog: z.boolean().default(false),
});

/**
 * Absent pluginParts are accepted but an empty list isn't. The digest must be "sha256:" and 64
 * lowercase hex digits; uppercase ones fail. Neither field is tied to the kind "plugin" by this
 * schema.
 */
const InstallInput = z.object({
  kind: z.enum(["skill", "plugin", "mcp", "api", "graphql"]),
  name: z.string().min(1).max(CAPABILITY_NAME_MAX_LENGTH),
  source: z.string().min(1).max(CAPABILITY_SOURCE_MAX_LENGTH),
  config: z.record(z.string(), z.json()).default({}),
  credential: z.string().max(16_384).optional(),
  /** Of the plugin that the user has seen, so that no other one is installed. */
  pluginDigest: z
    .string()
    .regex(/^sha256:[a-f0-9]{64}$/)
    .optional(),
  pluginParts: z.array(PluginPartSchema).min(1).max(2).optional(),
});

/** Installed skills, plugins, MCP servers, APIs and GraphQL interfaces. */
export const capabilities = {
  list: oc.output(z.array(CapabilityInstallSchema)),
  catalogSearch: oc
    .input(CatalogSearchInput)
    .output(z.object({ enabled: z.boolean(), results: z.array(IntegrationCatalogResultSchema) })),
  install: oc.input(InstallInput).output(CapabilityInstallSchema),
  pluginParts: oc
    .input(z.object({ id: Id, parts: z.array(PluginPartSchema).max(2) }))
    .output(z.object({ install: CapabilityInstallSchema.nullable() })),
  pluginPreview: oc
    .input(z.object({ source: z.string().min(1).max(CAPABILITY_SOURCE_MAX_LENGTH) }))
    .output(PluginPreviewSchema),
  remove: oc.input(z.object({ id: Id })).output(Ok),
};
