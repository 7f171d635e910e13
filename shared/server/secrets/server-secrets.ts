/*
 * Resolves the server's credentials from environment variables and decides whether stored content
 * is encrypted. The exported resolvers delegate to one of two paths: the auth secret and
 * encryption key go through resolveMainSecret, the dedicated credentials through
 * resolveDedicatedSecret. Both paths ask isDevSecretAllowed whether a placeholder may stand in;
 * outside development and tests they throw instead. Nothing is cached, so a call reads the
 * environment it is given, or process.env by default.
 */
import type { Environment } from "../environment.ts";

/* None of these is a secret: they serve in development, and are refused everywhere else. */
export const DEV_AUTH_SECRET_PLACEHOLDER = "dev-only-auth-secret-do-not-ship-it";
export const DEV_ENCRYPTION_KEY_PLACEHOLDER = "dev-only-crypt-key";
export const DEV_SUPERVISOR_TOKEN_PLACEHOLDER = "dev-only-supervisor-token-never-deploy";
export const DEV_SCREEN_PROXY_SECRET_PLACEHOLDER = "dev-only-screen-proxy-secret-never-deploy";
export const EXAMPLE_SUPERVISOR_TOKEN_PLACEHOLDER =
  "example-only-supervisor-token-put-your-own-here";
export const EXAMPLE_SCREEN_PROXY_SECRET_PLACEHOLDER =
  "example-only-screen-proxy-secret-put-your-own-here";

/**
 * Consulted for dedicated credentials only; resolveMainSecret compares against its own fallback.
 * These four run from 38 to 50 characters, so the length check alone would let them through.
 */
const refusedPlaceholders = new Set([
  DEV_SUPERVISOR_TOKEN_PLACEHOLDER,
  DEV_SCREEN_PROXY_SECRET_PLACEHOLDER,
  EXAMPLE_SUPERVISOR_TOKEN_PLACEHOLDER,
  EXAMPLE_SCREEN_PROXY_SECRET_PLACEHOLDER,
]);

const MIN_CREDENTIAL_LENGTH = 32;

/**
 * Leaves test runs out on purpose: resolveContentEncryption relies on this narrower answer to keep
 * encryption on in tests, while isDevSecretAllowed adds them back.
 */
function isDevelopment(env: Environment): boolean {
  return env["TOVELA_ALLOW_DEV_SECRETS"] === "1" || env["NODE_ENV"] === "development";
}

export function isDevSecretAllowed(env: Environment = process.env): boolean {
  const isTest = env["VITEST"] === "true" || env["VITEST"] === "1" || env["NODE_ENV"] === "test";
  return isTest || isDevelopment(env);
}

/** The value keeps its white space, since stored data may have been encrypted with it. */
function resolveMainSecret(env: Environment, name: string, fallback: string): string {
  const value = env[name] ?? "";
  // A value of only white space counts as unset here and yields the fallback.
  if (isDevSecretAllowed(env)) return value.trim() ? value : fallback;
  // Compares the trimmed value, so a placeholder padded with spaces is still refused, but returns
  // the untrimmed one.
  if (value.trim() && value.trim() !== fallback) return value;
  throw new Error(
    "Set BETTER_AUTH_SECRET and ENCRYPTION_KEY to long random strings before starting Velmorix outside local development or tests.",
  );
}

export function resolveAuthSecret(env: Environment = process.env): string {
  return resolveMainSecret(env, "BETTER_AUTH_SECRET", DEV_AUTH_SECRET_PLACEHOLDER);
}

export function resolveEncryptionKey(env: Environment = process.env): string {
  return resolveMainSecret(env, "ENCRYPTION_KEY", DEV_ENCRYPTION_KEY_PLACEHOLDER);
}

interface DedicatedSecret {
  name: string;
  /** What it is the credential of, in the words of the message. */
  holder: string;
  /** The variables whose values it must differ from. */
  conflicts: readonly string[];
  /**
   * Without a fallback the variable must be set even in development and tests.
   */
  developmentFallback?: string;
}

/**
 * Two names give "A and B", three give "A, B, and C".
 */
function enumerate(names: readonly string[]): string {
  if (names.length < 3) return names.join(" and ");
  return `${names.slice(0, -1).join(", ")}, and ${names.at(-1)}`;
}

function resolveDedicatedSecret(env: Environment, secret: DedicatedSecret): string {
  const { name, holder, conflicts, developmentFallback } = secret;
  const isStrict = !isDevSecretAllowed(env);
  // Unlike the main secrets, a dedicated credential is trimmed, and the trimmed form is what gets
  // checked and returned.
  const value = env[name]?.trim();
  if (!value) {
    if (developmentFallback && !isStrict) return developmentFallback;
    throw new Error(`Set ${name} to a dedicated random ${holder} credential.`);
  }
  if (isStrict && refusedPlaceholders.has(value)) {
    throw new Error(`Replace the ${name} placeholder with a dedicated random credential.`);
  }
  // Applies in development and tests too, though a fallback has already been returned by then and
  // skips it.
  if (conflicts.some((other) => env[other] === value)) {
    throw new Error(`${name} must differ from ${enumerate(conflicts)}.`);
  }
  if (isStrict && value.length < MIN_CREDENTIAL_LENGTH) {
    throw new Error(
      `${name} must be at least ${MIN_CREDENTIAL_LENGTH} characters outside local tests.`,
    );
  }
  return value;
}

export function resolveSupervisorToken(env: Environment = process.env): string {
  return resolveDedicatedSecret(env, {
    name: "SANDBOX_SUPERVISOR_TOKEN",
    holder: "supervisor",
    conflicts: ["BETTER_AUTH_SECRET", "SCREEN_PROXY_SECRET"],
    developmentFallback: DEV_SUPERVISOR_TOKEN_PLACEHOLDER,
  });
}

export function resolveScreenProxySecret(env: Environment = process.env): string {
  return resolveDedicatedSecret(env, {
    name: "SCREEN_PROXY_SECRET",
    holder: "screen proxy",
    conflicts: ["BETTER_AUTH_SECRET", "SANDBOX_SUPERVISOR_TOKEN"],
    developmentFallback: DEV_SCREEN_PROXY_SECRET_PLACEHOLDER,
  });
}

/**
 * Has no fallback, so it throws in development as well when unset. The supervisor and screen proxy
 * lists don't name this variable, so a shared value is found only when this token, or the node
 * route secret, is resolved.
 */
export function resolveUpdaterToken(env: Environment = process.env): string {
  return resolveDedicatedSecret(env, {
    name: "TOVELA_UPDATER_TOKEN",
    holder: "updater",
    conflicts: ["BETTER_AUTH_SECRET", "SANDBOX_SUPERVISOR_TOKEN", "SCREEN_PROXY_SECRET"],
  });
}

/**
 * Must differ from the five other secrets resolved here, the encryption key included.
 */
export function resolveNodeRouteSecret(env: Environment = process.env): string {
  return resolveDedicatedSecret(env, {
    name: "NODE_ROUTE_SECRET",
    holder: "node route",
    conflicts: [
      "BETTER_AUTH_SECRET",
      "ENCRYPTION_KEY",
      "SANDBOX_SUPERVISOR_TOKEN",
      "SCREEN_PROXY_SECRET",
      "TOVELA_UPDATER_TOKEN",
    ],
  });
}

/** Tests run with encryption, as production does. */
export function resolveContentEncryption(env: Environment = process.env): boolean {
  const setting = env["CONTENT_ENCRYPTION"]?.trim().toLowerCase();
  // Unset or blank means on, except in development.
  if (!setting) return !isDevelopment(env);
  if (setting === "on" || setting === "off") return setting === "on";
  // Other words, such as "true" or "1", stop with an error, so a misspelt setting can't silently
  // switch encryption either way.
  throw new Error('CONTENT_ENCRYPTION must be "on" or "off".');
}
