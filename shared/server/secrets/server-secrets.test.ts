/*
 * Covers which credential each resolver takes from an environment, which ones it refuses and with
 * what message, and how a bearer header is compared. The resolvers get the environment as an
 * argument, so the tables pass small objects and leave the real one alone.
 */
import { expect, test } from "vitest";
import { hasValidBearerToken } from "./bearer-token.ts";
import {
  DEV_AUTH_SECRET_PLACEHOLDER,
  DEV_ENCRYPTION_KEY_PLACEHOLDER,
  DEV_SUPERVISOR_TOKEN_PLACEHOLDER,
  EXAMPLE_SUPERVISOR_TOKEN_PLACEHOLDER,
  resolveAuthSecret,
  resolveContentEncryption,
  resolveEncryptionKey,
  resolveNodeRouteSecret,
  resolveScreenProxySecret,
  resolveSupervisorToken,
  resolveUpdaterToken,
} from "./server-secrets.ts";

/**
 * Exactly the least length accepted outside local tests; one character less is refused below.
 */
const long = "x".repeat(32);
const development = { NODE_ENV: "development" };

// A blank key counts as unset and gives way to the placeholder, while " short " comes back with
// its spaces. The updater token is trimmed and may equal ENCRYPTION_KEY, unlike the node route
// secret below. Content encryption is off by default in development but on in tests.
test.each([
  [resolveAuthSecret, development, DEV_AUTH_SECRET_PLACEHOLDER],
  [resolveEncryptionKey, { VITEST: "true", ENCRYPTION_KEY: " " }, DEV_ENCRYPTION_KEY_PLACEHOLDER],
  [resolveEncryptionKey, { ENCRYPTION_KEY: " short " }, " short "],
  [resolveSupervisorToken, { TOVELA_ALLOW_DEV_SECRETS: "1" }, DEV_SUPERVISOR_TOKEN_PLACEHOLDER],
  [resolveSupervisorToken, { NODE_ENV: "test", SANDBOX_SUPERVISOR_TOKEN: "short" }, "short"],
  [resolveUpdaterToken, { TOVELA_UPDATER_TOKEN: ` ${long}\n`, ENCRYPTION_KEY: long }, long],
  [resolveContentEncryption, { ...development, CONTENT_ENCRYPTION: " ON " }, true],
  [resolveContentEncryption, development, false],
  [resolveContentEncryption, { NODE_ENV: "test" }, true],
])("%o takes %j", (resolve, env, value) => {
  expect(resolve(env)).toBe(value);
});

// A string given to toThrow needs to be only a part of the message, so the second row names just
// its beginning. Spaces around a placeholder don't hide it. The token "a" is also too short, but
// the clash is reported, so that check comes before the one for length. The updater token has no
// fallback even in development.
test.each([
  [
    resolveAuthSecret,
    {},
    "Set BETTER_AUTH_SECRET and ENCRYPTION_KEY to long random strings before starting Velmorix outside local development or tests.",
  ],
  [
    resolveAuthSecret,
    { BETTER_AUTH_SECRET: ` ${DEV_AUTH_SECRET_PLACEHOLDER} ` },
    "Set BETTER_AUTH_SECRET",
  ],
  [
    resolveScreenProxySecret,
    { TOVELA_ALLOW_DEV_SECRETS: "true" },
    "Set SCREEN_PROXY_SECRET to a dedicated random screen proxy credential.",
  ],
  [
    resolveUpdaterToken,
    development,
    "Set TOVELA_UPDATER_TOKEN to a dedicated random updater credential.",
  ],
  [
    resolveScreenProxySecret,
    { SCREEN_PROXY_SECRET: EXAMPLE_SUPERVISOR_TOKEN_PLACEHOLDER },
    "Replace the SCREEN_PROXY_SECRET placeholder with a dedicated random credential.",
  ],
  [
    resolveSupervisorToken,
    { SANDBOX_SUPERVISOR_TOKEN: "a", BETTER_AUTH_SECRET: "a" },
    "SANDBOX_SUPERVISOR_TOKEN must differ from BETTER_AUTH_SECRET and SCREEN_PROXY_SECRET.",
  ],
  [
    resolveNodeRouteSecret,
    { ...development, NODE_ROUTE_SECRET: long, ENCRYPTION_KEY: long },
    "NODE_ROUTE_SECRET must differ from BETTER_AUTH_SECRET, ENCRYPTION_KEY, SANDBOX_SUPERVISOR_TOKEN, SCREEN_PROXY_SECRET, and TOVELA_UPDATER_TOKEN.",
  ],
  [
    resolveSupervisorToken,
    { SANDBOX_SUPERVISOR_TOKEN: long.slice(1) },
    "SANDBOX_SUPERVISOR_TOKEN must be at least 32 characters outside local tests.",
  ],
  [
    resolveContentEncryption,
    { CONTENT_ENCRYPTION: "yes" },
    'CONTENT_ENCRYPTION must be "on" or "off".',
  ],
])("%o refuses %j", (resolve, env, message) => {
  expect(() => resolve(env)).toThrow(message);
});

// The scheme is case-sensitive and the token is not trimmed, so one trailing space is enough to
// fail. An empty expected token matches nothing, not even an empty header token.
test.each([
  ["Bearer abc", "abc", true],
  ["Bearer abd", "abc", false],
  ["Bearer abc ", "abc", false],
  ["bearer abc", "abc", false],
  [undefined, "", false],
  ["Bearer ", "", false],
])("the header %j carries the token %j: %s", (header, token, isValid) => {
  expect(hasValidBearerToken(header, token)).toBe(isValid);
});
