/*
 * Checks the bounds of a server config and the helpers that parse OAuth parameters and fill
 * placeholders. The config cases start from a minimal remote or local server, spread one extra
 * field over it and compare the first issue's message, where undefined means the config was
 * accepted. The later tests call the OAuth helpers directly, without a schema around them.
 */
import { expect, test } from "vitest";
import {
  mcpOAuthEnvReferences,
  parseMcpOAuthAuthorizationParams,
  resolveMcpOAuthEnv,
  resolveMcpOAuthFileTemplate,
  resolveMcpOAuthTemplate,
} from "./mcp-oauth.ts";
import { McpRemoteEndpointSchema, McpServerConfigInput } from "./mcp-servers.ts";

test.each([
  ["https://a.com/mcp?x=1", true],
  ["http://192.168.0.2:80", true],
  ["https://a.com/#", false],
  ["https://a.com/#x", false],
  ["https://me:pw@a.com", false],
  ["ftp://a.com", false],
  ["javascript:alert(1)", false],
])("endpoint %s", (endpoint, accepted) => {
  expect(McpRemoteEndpointSchema.safeParse(endpoint).success).toBe(accepted);
});

/**
 * Keys run A0, A1 and so on, which suits both header and environment names, so only the count can
 * fail.
 */
const entries = (count: number) =>
  Object.fromEntries(Array.from({ length: count }, (_, at) => [`A${at}`, "x"]));
const remote = { transport: "sse", slug: "a", name: "A", endpoint: "https://a.com" };
const local = { transport: "stdio", slug: "a", name: "A", command: "run" };
const message = "Extra authorization parameters cannot set the OAuth flow's own parameters";

test.each([
  [{ ...remote, headers: entries(32) }, undefined],
  [{ ...remote, headers: entries(33) }, "At most 32 headers are allowed"],
  [{ ...local, env: entries(33) }, "At most 32 environment variables are allowed"],
  [{ ...local, files: entries(9) }, "At most 8 credential files are allowed"],
  [{ ...remote, oauthClient: { clientId: "c", authorizationParams: "?prompt=x" } }, undefined],
  [{ ...remote, oauthClient: { clientId: "c", authorizationParams: "a=b&scope=x" } }, message],
])("server %#", (config, problem) => {
  expect(McpServerConfigInput.safeParse(config).error?.issues[0]?.message).toBe(problem);
});

const oauthClient = { clientId: "c" };
const signInAt = { ...oauthClient, authorizationServer: "https://sign-in.com" };
// The first case lacks the authorizationServer a local client needs, so there is no data. The last
// shows a remote server dropping that key without an error.
test.each([
  [{ ...local, oauthClient }, undefined],
  [{ ...local, oauthClient: signInAt }, signInAt],
  [{ ...remote, oauthClient: signInAt }, oauthClient],
])("only a local server names where its client signs in: %#", (config, client) => {
  expect(McpServerConfigInput.safeParse(config).data?.oauthClient).toEqual(client);
});

test("extra authorization parameters", () => {
  // The later a=3 replaces a=1+2, %26 decodes to "&", and the outer blanks and question mark are
  // ignored.
  expect(parseMcpOAuthAuthorizationParams(" ?a=1+2&b=%26&a=3 ")).toEqual({ a: "3", b: "&" });
  expect(parseMcpOAuthAuthorizationParams("")).toEqual({});
  expect(() => parseMcpOAuthAuthorizationParams("state=1")).toThrow(
    "state is set by the OAuth flow and cannot be an extra parameter",
  );
});

test("placeholders", () => {
  // The misspelt name lands in unknown, the two spellings of access_token count once, and {{x}} is
  // no OAuth placeholder.
  const text = "{{oauth.access_token}} {{ oauth.acess_token }} {{ oauth.access_token }} {{x}}";
  expect(mcpOAuthEnvReferences(text)).toEqual({
    fields: ["access_token"],
    unknown: ["acess_token"],
  });
  // In a replacement string "$&" would insert the matched text, so this value shows that it goes
  // in literally.
  const values = { access_token: "a$&b", scope: "" };
  expect(
    resolveMcpOAuthEnv({ T: "<{{oauth.access_token}}|{{ oauth.access_token }}>" }, values),
  ).toEqual({ T: "<a$&b|a$&b>" });
  // Three ways to be unavailable: an empty value, a name inherited from Object.prototype and a
  // missing key.
  for (const name of ["scope", "constructor", "client_id"]) {
    expect(() => resolveMcpOAuthTemplate(`{{ oauth.${name} }}`, values, "TOKEN")).toThrow(
      `MCP OAuth value oauth.${name} is not available for TOKEN`,
    );
  }
});

test("a value stays one value inside a JSON file", () => {
  const values = { access_token: 'a"b\\' };
  const inJson = '{"token":"{{ oauth.access_token }}"}';
  // Quotes and backslashes are escaped inside JSON, while the plain text below receives the value
  // unchanged.
  expect(JSON.parse(resolveMcpOAuthFileTemplate(inJson, values, "f"))).toEqual({ token: 'a"b\\' });
  expect(resolveMcpOAuthFileTemplate("token={{oauth.access_token}}", values, "f")).toBe(
    'token=a"b\\',
  );
});
