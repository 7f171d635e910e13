/*
 * Reads from an install's config which parts of a plugin it has and how many skills, and tells
 * whether an MCP server is ready. The config is parsed leniently: an invalid one leads to a
 * default, not an exception.
 */
import type { CapabilityInstall } from "#contract/tools/capabilities.ts";
import type { McpServer } from "#contract/tools/mcp-servers.ts";
import { type PluginPart, PluginPartSchema, PluginPreviewSchema } from "#contract/tools/plugins.ts";

type Install = Pick<CapabilityInstall, "config">;

const PartsSchema = PluginPartSchema.array();

/** An install without a valid list of parts has both. */
export const installedPluginParts = (config: Install["config"]): PluginPart[] =>
  PartsSchema.safeParse(config["parts"]).data ?? ["connector", "skills"];

export const hasPluginConnector = ({ config }: Install): boolean =>
  installedPluginParts(config).includes("connector");

/**
 * Skills listed in the config count as 0 when the parts leave them out.
 */
export function pluginSkillCount({ config }: Install): number {
  if (!installedPluginParts(config).includes("skills")) return 0;
  return PluginPreviewSchema.safeParse(config).data?.skills.length ?? 0;
}

export const mcpServerReady = (server: Pick<McpServer, "oauthStatus" | "health">): boolean =>
  server.oauthStatus === "connected" || server.health.status === "ok";
