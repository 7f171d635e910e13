/** What a server's OAuth sign-in gives to the environment and the files of a local tool server. */

export const MCP_OAUTH_ENV_FIELDS = [
  "access_token",
  "refresh_token",
  "client_id",
  "client_secret",
  "expires_at",
  "scope",
  "token_type",
] as const;
export type McpOAuthEnvField = (typeof MCP_OAUTH_ENV_FIELDS)[number];
export type McpOAuthValues = Partial<Record<McpOAuthEnvField, string>>;

/** `{{ oauth.access_token }}`; the blanks before the end belong to the name until it is trimmed. */
const placeholder = /\{\{\s*oauth\.([^{}]+)\}\}/g;

function isOAuthEnvField(name: string): name is McpOAuthEnvField {
  return MCP_OAUTH_ENV_FIELDS.some((field) => field === name);
}

export function mcpOAuthEnvReferences(text: string): {
  fields: McpOAuthEnvField[];
  unknown: string[];
} {
  const names = new Set(Array.from(text.matchAll(placeholder), ([, name = ""]) => name.trim()));
  return {
    fields: [...names].filter(isOAuthEnvField),
    unknown: [...names].filter((name) => !isOAuthEnvField(name)),
  };
}

export function resolveMcpOAuthTemplate(
  template: string,
  values: McpOAuthValues,
  label: string,
): string {
  // With a text in place of the function, "$&" within a secret would be replaced too.
  return template.replace(placeholder, (_, written: string) => {
    const name = written.trim();
    const value = isOAuthEnvField(name) ? values[name] : undefined;
    if (!value) throw new Error(`MCP OAuth value oauth.${name} is not available for ${label}`);
    return value;
  });
}

export function resolveMcpOAuthEnv(
  env: Readonly<Record<string, string>>,
  values: McpOAuthValues,
): Record<string, string> {
  return Object.fromEntries(
    Object.entries(env).map(([name, template]) => [
      name,
      resolveMcpOAuthTemplate(template, values, name),
    ]),
  );
}

export function resolveMcpOAuthFileTemplate(
  template: string,
  values: McpOAuthValues,
  label: string,
): string {
  const inserted = isJson(template.replace(placeholder, "0")) ? escapedForJson(values) : values;
  return resolveMcpOAuthTemplate(template, inserted, label);
}

function isJson(text: string): boolean {
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
}

function escapedForJson(values: McpOAuthValues): McpOAuthValues {
  return Object.fromEntries(
    Object.entries(values).map(([name, value]) => [
      name,
      value && JSON.stringify(value).slice(1, -1),
    ]),
  );
}

/** The OAuth flow sets these itself. */
export const RESERVED_OAUTH_AUTHORIZATION_PARAMS: readonly string[] = [
  "response_type",
  "client_id",
  "redirect_uri",
  "scope",
  "state",
  "code_challenge",
  "code_challenge_method",
  "resource",
];

export function parseMcpOAuthAuthorizationParams(text: string): Record<string, string> {
  const params = [...new URLSearchParams(text.trim())]; // drops a leading "?"
  const reserved = params.find(([name]) => RESERVED_OAUTH_AUTHORIZATION_PARAMS.includes(name));
  if (reserved) {
    throw new Error(`${reserved[0]} is set by the OAuth flow and cannot be an extra parameter`);
  }
  return Object.fromEntries(params);
}

export const MCP_OAUTH_ERROR_CODES = [
  "MCP_OAUTH_UNAVAILABLE",
  /** The server now signs in elsewhere than when its OAuth client was set up. */
  "MCP_OAUTH_SERVER_MISMATCH",
  "MCP_OAUTH_TOO_MANY_PENDING",
] as const;
export type McpOAuthErrorCode = (typeof MCP_OAUTH_ERROR_CODES)[number];

export function isMcpOAuthErrorCode(value: unknown): value is McpOAuthErrorCode {
  return MCP_OAUTH_ERROR_CODES.some((code) => code === value);
}
