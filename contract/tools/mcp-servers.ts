/*
 * Describes MCP servers from two sides: what a user submits and what the service reports back.
 * Input is split by transport, so a remote server must give an endpoint and a local one a command,
 * while both share the slug, name and secret fields. The URL, count and OAuth parameter checks are
 * small predicates plugged into those schemas. Reported servers carry the names of headers,
 * variables and files plus a hasSecret flag in place of the values.
 */
import { z } from "zod";
import { absoluteUrl } from "../addresses/urls.ts";
import { HTTP_TOKEN } from "../checks.ts";
import { Id } from "../primitives.ts";
import { SpaceAvailabilitySchema } from "../work/skills.ts";
import { parseMcpOAuthAuthorizationParams } from "./mcp-oauth.ts";

/** The last is a process that the service starts and talks to over its standard streams. */
export const McpTransportSchema = z.enum(["streamable_http", "sse", "stdio"]);
export type McpTransport = z.infer<typeof McpTransportSchema>;

function isRemoteEndpoint(text: string): boolean {
  const url = absoluteUrl(text);
  // The protocol includes its colon, and the pattern is anchored at both ends, so "ftp:" and
  // "javascript:" are refused.
  if (!url || !/^https?:$/.test(url.protocol)) return false;
  // An empty fragment shows in the text alone.
  return url.username + url.password + url.hash === "" && !text.endsWith("#");
}

export const McpRemoteEndpointSchema = z
  .url()
  .max(2048)
  .refine(
    isRemoteEndpoint,
    "MCP remote endpoint must be an HTTP(S) URL without credentials or a fragment",
  );
export type McpRemoteEndpoint = z.infer<typeof McpRemoteEndpointSchema>;

/**
 * Makes a check for one limit, which is itself allowed: with 32, a map of 32 keys passes and one
 * of 33 fails.
 */
const hasAtMost = (limit: number) => (map: object) => Object.keys(map).length <= limit;

export const McpHeadersSchema = z
  .record(z.string().regex(HTTP_TOKEN), z.string().max(4096))
  .refine(hasAtMost(32), "At most 32 headers are allowed");
export type McpHeaders = z.infer<typeof McpHeadersSchema>;

/**
 * Also used for the keys of credential files. "A1" and "_X" pass; "1A" and "a" do not.
 */
const EnvironmentName = z.string().regex(/^[A-Z_][A-Z0-9_]*$/);

const Environment = z
  .record(EnvironmentName, z.string().max(4096))
  .refine(hasAtMost(32), "At most 32 environment variables are allowed");

/** Credential files by name, with their content. */
export const McpStdioFilesSchema = z
  .record(EnvironmentName, z.string().max(65_536))
  .refine(hasAtMost(8), "At most 8 credential files are allowed");
export type McpStdioFiles = z.infer<typeof McpStdioFilesSchema>;

/**
 * Turns the parser's exception into a yes or no for refine. The parsed result is thrown away, so
 * the config keeps the text and whoever needs the parameters must parse it again.
 */
function areExtraAuthorizationParams(text: string): boolean {
  try {
    parseMcpOAuthAuthorizationParams(text);
    return true;
  } catch {
    return false;
  }
}

/**
 * The client id is trimmed before its length is checked, so blanks alone fail. The secret is not
 * trimmed, since a blank may belong to it.
 */
const OAuthClient = z.object({
  clientId: z.string().trim().min(1).max(512),
  clientSecret: z.string().min(1).max(4096).optional(),
  scope: z.string().trim().max(2000).optional(),
  /** In the form of a query. */
  authorizationParams: z
    .string()
    .trim()
    .max(1000)
    .refine(
      areExtraAuthorizationParams,
      "Extra authorization parameters cannot set the OAuth flow's own parameters",
    )
    .optional(),
});

/**
 * A slug has 1 to 64 characters. The defaults also apply when an existing server is changed:
 * leaving out enabled reads as true, and leaving out description as "".
 */
const ServerConfig = z.object({
  slug: z.string().regex(/^[a-z0-9][a-z0-9_-]{0,63}$/),
  name: z.string().trim().min(1).max(120),
  description: z.string().max(2000).default(""),
  enabled: z.boolean().default(true),
  /** Never given back. */
  secret: z.string().max(16_384).optional(),
  /** Drops the stored secret. */
  clearCredential: z.boolean().optional(),
});

/**
 * The client may be null or left out, and parsing keeps the two apart; missing headers become an
 * empty map.
 */
const RemoteServerConfig = ServerConfig.extend({
  endpoint: McpRemoteEndpointSchema,
  headers: McpHeadersSchema.default({}),
  oauthClient: OAuthClient.nullish(),
});

/** What a user sets to add or change a server. */
export const McpServerConfigInput = z.discriminatedUnion("transport", [
  RemoteServerConfig.extend({ transport: z.literal("streamable_http") }),
  RemoteServerConfig.extend({ transport: z.literal("sse") }),
  ServerConfig.extend({
    transport: z.literal("stdio"),
    command: z.string().min(1).max(512),
    args: z.array(z.string().max(2048)).max(64).default([]),
    env: Environment.default({}),
    files: McpStdioFilesSchema.optional(),
    oauthClient: OAuthClient.extend({ authorizationServer: McpRemoteEndpointSchema }).nullish(),
  }),
]);
/**
 * The type after parsing, so fields with a default, such as enabled or args, are required here
 * although a caller may omit them.
 */
export type McpServerConfigInput = z.infer<typeof McpServerConfigInput>;

/**
 * The nullable fields must still be present. A toolCount of 0 is a known count, unlike null.
 */
export const McpServerHealthSchema = z.object({
  status: z.enum(["unknown", "installing", "ok", "error"]),
  message: z.string().nullable(),
  toolCount: z.int().min(0).nullable(),
  checkedAt: z.string().nullable(),
});
export type McpServerHealth = z.infer<typeof McpServerHealthSchema>;

/** A server as the service tells of it: of headers, environment and files only the names. */
export const McpServerSchema = z.object({
  id: Id,
  spaceId: Id,
  /** The installed capability that brought the server. */
  installId: Id.nullish(),
  slug: z.string(),
  name: z.string(),
  description: z.string(),
  transport: McpTransportSchema,
  endpoint: z.url().nullable(),
  command: z.string().nullable(),
  args: z.array(z.string()),
  envKeys: z.array(z.string()),
  fileKeys: z.array(z.string()),
  headerKeys: z.array(z.string()),
  hasSecret: z.boolean(),
  oauthStatus: z.enum(["none", "connected", "reconnect"]),
  oauthClientId: z.string().nullable(),
  unavailable: z.boolean().optional(),
  health: McpServerHealthSchema,
  enabled: z.boolean(),
  revision: z.int().min(1),
  availability: SpaceAvailabilitySchema.optional(),
  createdAt: z.string(),
  updatedAt: z.string(),
});
/**
 * One flat shape serves all transports: endpoint and command are both nullable, and the schema
 * does not tie them to the transport.
 */
export type McpServer = z.infer<typeof McpServerSchema>;

/** A bot's use of a server. */
export const BotMcpServerSchema = z.object({
  id: Id,
  botId: Id,
  serverId: Id,
  allowAllTools: z.boolean(),
  /** Counts when not all are allowed. */
  allowedTools: z.array(z.string().min(1).max(200)),
  createdAt: z.string(),
  updatedAt: z.string(),
});
export type BotMcpServer = z.infer<typeof BotMcpServerSchema>;
