/*
 * Checks which credentials, generated secrets and HTTP requests the schemas accept, and the exact
 * wording when they refuse. Most cases go through one helper that flattens the issues of a parse
 * into strings, so an empty list means accepted. Origins are tried against two schemas built by
 * the same factory, one strict and one that also admits HTTP on the local network.
 */
import { expect, test } from "vitest";
import type { z } from "zod";
import { GenerateSecretInput, GeneratedSecretRules } from "./generated-secrets.ts";
import {
  BotSecretDestination,
  BotSecretDestinationInput,
  SecretHttpRequest,
  botSecretDestinationSchema,
} from "./secrets.ts";

/**
 * Joins the path and the message of each issue with ": ", so a nested field reads "auth: name:
 * Unsupported credential header". An issue on the whole value has an empty path and leaves the
 * message alone.
 */
function problems(schema: z.ZodType, value: unknown): string[] {
  const issues = schema.safeParse(value).error?.issues ?? [];
  return issues.map((issue) => [...issue.path, issue.message].join(": "));
}

const ForLocalNetwork = botSecretDestinationSchema({ allowPrivateHttpOrigin: true });
const badOrigin =
  "origin: Expected an HTTPS origin without a path, credentials, query, or fragment";
const badLocalOrigin =
  "origin: Expected an HTTPS origin, or an HTTP origin on a private LAN host, without a path, credentials, query, or fragment";

test.each([
  ["https://example.com", [], []],
  ["https://example.com:8443/", [], []],
  ["https://example.com/a", [badOrigin], [badLocalOrigin]],
  ["https://example.com?a", [badOrigin], [badLocalOrigin]],
  ["https://example.com#a", [badOrigin], [badLocalOrigin]],
  ["https://me@example.com", [badOrigin], [badLocalOrigin]],
  ["https://metadata.google.internal.", [badOrigin], [badLocalOrigin]],
  ["https://[::ffff:169.254.169.254]", [badOrigin], [badLocalOrigin]],
  ["http://192.168.0.9", [badOrigin], []],
  ["http://8.8.8.8", [badOrigin], [badLocalOrigin]],
  ["ftp://192.168.0.9", [badOrigin], [badLocalOrigin]],
  ["", [badOrigin], [badLocalOrigin]],
])("a credential for %s", (origin, anywhere, onLocalNetwork) => {
  // Bearer keeps the extra HTTPS rule for logins out of these cases.
  const destination = { name: "key", origin, auth: { type: "bearer" } };
  expect(problems(BotSecretDestination, destination)).toEqual(anywhere);
  expect(problems(ForLocalNetwork, destination)).toEqual(onLocalNetwork);
});

test("a website login needs https on the local network too", () => {
  // This origin passes the local network rule, so the message must come from the later check for
  // logins.
  const login = { name: "nas", origin: "http://192.168.0.9", auth: { type: "login" } };
  expect(problems(ForLocalNetwork, login)).toEqual([
    "origin: Website logins require an HTTPS origin",
  ]);
});

// The check works on the variable's name, not the credential's: "ld-x" becomes LD_X, with capitals
// and an underscore.
test.each([
  ["github-token", []],
  [
    "path",
    ["name: $PATH is reserved and cannot be used as a command variable; choose another name"],
  ],
  [
    "ld-x",
    ["name: $LD_X is reserved and cannot be used as a command variable; choose another name"],
  ],
])("a command variable named %s", (name, expected) => {
  expect(problems(BotSecretDestination, { name, auth: { type: "command" } })).toEqual(expected);
});

test("a command variable has no site, everything else needs one", () => {
  const variable = { name: "token", origin: "https://a.com", auth: { type: "command" } };
  expect(problems(BotSecretDestination, variable)).toEqual([
    "origin: Command variables have no site; leave origin empty",
  ]);
  // No origin is given, so the default "" is what gets refused.
  const key = { name: "token", auth: { type: "bearer" } };
  expect(problems(BotSecretDestinationInput, key)).toEqual(["origin: A site is required"]);
});

// Case does not matter. "te" is refused as a whole name, while "template", which merely begins
// with it, is allowed.
test.each([
  ["X-Api-Key", true],
  ["HOST", false],
  ["Sec-Fetch-Mode", false],
  ["X-Forwarded-For", false],
  ["te", false],
  ["template", true],
])("a credential in the header %s", (name, allowed) => {
  const destination = { name: "key", origin: "https://a.com", auth: { type: "header", name } };
  const expected = allowed ? [] : ["auth: name: Unsupported credential header"];
  expect(problems(BotSecretDestination, destination)).toEqual(expected);
});

/**
 * The cases spread this first and then override it, so a later type wins over "login".
 */
const login = { type: "login", origin: "https://a.com", username: "me" };
// The first two cases sit on either side of the limit of 55. The others show that one parse
// reports several problems, and that even command: false is refused for a command variable.
test.each([
  [{ ...login, name: "a".repeat(55), command: true }, []],
  [
    { ...login, name: "a".repeat(56), command: true },
    ["name: Use a name of at most 55 characters to also save a command variable"],
  ],
  [
    { type: "login", name: "a" },
    ["origin: A login needs its site", "username: A login needs a username"],
  ],
  [
    { ...login, type: "command", name: "a", command: false },
    [
      "command: Only a login can also be saved as a command variable",
      "type: A command variable has no site or username",
    ],
  ],
])("generating a secret: %j", (input, expected) => {
  expect(problems(GenerateSecretInput, input)).toEqual(expected);
});

test("rules for generated secrets", () => {
  expect(GeneratedSecretRules.parse({})).toMatchObject({ length: 20, symbols: true });
  const none = { lowercase: false, uppercase: false, digits: false, symbols: false };
  expect(problems(GeneratedSecretRules, none)).toEqual(["Allow at least one kind of character"]);
  // All 32 ASCII punctuation characters; the backslashes before the quote and the backslash are
  // only escapes.
  const allPunctuation = "!\"#$%&'()*+,-./:;<=>?@[\\]^_`{|}~";
  expect(problems(GeneratedSecretRules, { allowedSymbols: allPunctuation })).toEqual([]);
  expect(problems(GeneratedSecretRules, { allowedSymbols: "!a" })).toEqual([
    "allowedSymbols: Use only punctuation characters",
  ]);
});

// An empty string still counts as a body. With no method the default GET applies, so the body is
// refused there too.
test.each([
  [undefined, false],
  ["HEAD", false],
  ["DELETE", true],
])("a %s request with an empty body", (method, allowed) => {
  const request = { name: "key", url: "https://a.com", method, body: "" };
  expect(SecretHttpRequest.safeParse(request).success).toBe(allowed);
});
