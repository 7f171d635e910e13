/*
 * Defines how a credential is named, where it may be sent and how it is applied, together with the
 * inputs that store, reveal or use one. A base object holds name, origin and auth, and two
 * stricter schemas grow from it: a factory adds the full rules on origins and names, and the input
 * form asks only that a site be given. Which rules apply follows from auth.type, as a command
 * variable has no site and a login needs HTTPS. Stored names are looser than new ones, so older
 * entries can still be listed and revealed.
 */
import { z } from "zod";
import { isCloudMetadataHost, isPrivateNetworkHost } from "../addresses/hosts.ts";
import { absoluteUrl, isBareUrl } from "../addresses/urls.ts";
import { HTTP_TOKEN } from "../checks.ts";
import { Id, settingsScopeInput } from "../primitives.ts";
import { AGENT_SECRET_NAME_PATTERN, commandVariableNameIssue } from "./command-variables.ts";

/**
 * The upper limit for each value submitted through SecretValue; an empty value is refused as well.
 */
export const BOT_SECRET_VALUE_MAX_LENGTH = 16_384;
const SecretValue = z.string().min(1).max(BOT_SECRET_VALUE_MAX_LENGTH);

export const BotSecretName = z.string().regex(/^[a-z][a-z0-9_-]{0,63}$/);
export type BotSecretName = z.infer<typeof BotSecretName>;

/** Existing credentials may have names that are no longer given. */
export const StoredBotSecretName = z.string().min(1).max(256);
export type StoredBotSecretName = z.infer<typeof StoredBotSecretName>;

/** Headers that decide where a request goes, how it is read or who seems to have sent it. */
const unsupportedHeader =
  /^(?:host|connection|content-length|content-type|transfer-encoding|te|trailer|upgrade|cookie|origin|referer|accept)$|^(?:proxy|sec)-|forwarded/i;

/**
 * The pattern has no g flag, so test keeps no position between calls and sharing it is harmless.
 * Its first group must match the whole name, "proxy-" and "sec-" count at the start, and
 * "forwarded" counts anywhere.
 */
const CredentialHeaderName = z
  .string()
  .max(120)
  .regex(HTTP_TOKEN)
  .refine((name) => !unsupportedHeader.test(name), "Unsupported credential header");

/** How a credential is applied. */
export const BotSecretAuth = z.discriminatedUnion("type", [
  z.object({ type: z.literal("bearer") }),
  z.object({ type: z.literal("header"), name: CredentialHeaderName }),
  z.object({
    type: z.literal("basic"),
    username: z
      .string()
      .max(200)
      .regex(/^[^:\r\n]+$/),
  }),
  z.object({ type: z.literal("login") }),
  z.object({ type: z.literal("command") }),
]);
export type BotSecretAuth = z.infer<typeof BotSecretAuth>;

export interface BotSecretDestinationOptions {
  /** For credentials of services on the local network. */
  allowPrivateHttpOrigin?: boolean;
}

function isSecretOrigin(origin: string, allowPrivateHttp: boolean): boolean {
  // Longer text is not parsed at all and is refused like text that is no URL.
  const url = origin.length <= 2048 ? absoluteUrl(origin) : undefined;
  // Comes before the scheme is looked at, so neither HTTPS nor the local network option can let a
  // metadata host through.
  if (!url || isCloudMetadataHost(url.hostname)) return false;
  if (!isBareUrl(url) || url.pathname !== "/") return false;
  if (url.protocol === "https:") return true;
  return allowPrivateHttp && url.protocol === "http:" && isPrivateNetworkHost(url.hostname);
}

const Destination = z.object({
  name: BotSecretName,
  /** Empty for a command variable, which has no site. */
  origin: z.string().max(2048).default(""),
  auth: BotSecretAuth,
});

/**
 * Only an explicit true relaxes the rule; with no options the schema is the strict one. The
 * message is chosen to match, so callers see the rule that was applied.
 */
export function botSecretDestinationSchema(options?: BotSecretDestinationOptions) {
  const allowPrivateHttp = options?.allowPrivateHttpOrigin === true;
  const originMessage = allowPrivateHttp
    ? "Expected an HTTPS origin, or an HTTP origin on a private LAN host, without a path, credentials, query, or fragment"
    : "Expected an HTTPS origin without a path, credentials, query, or fragment";

  return Destination.superRefine(({ name, origin, auth }, context) => {
    const report = (field: "name" | "origin", message: string) =>
      context.addIssue({ code: "custom", path: [field], message });

    // Both problems of a command variable can be reported at once, whereas the branches below
    // report at most one. The name is checked here alone because only this kind becomes an
    // environment variable.
    if (auth.type === "command") {
      if (origin !== "") report("origin", "Command variables have no site; leave origin empty");
      const nameIssue = commandVariableNameIssue(name);
      if (nameIssue) report("name", nameIssue);
    } else if (!isSecretOrigin(origin, allowPrivateHttp)) {
      report("origin", originMessage);
    } else if (auth.type === "login" && absoluteUrl(origin)?.protocol !== "https:") {
      // Reached only when private HTTP is allowed, since otherwise isSecretOrigin has already
      // refused anything but HTTPS.
      report("origin", "Website logins require an HTTPS origin");
    }
  });
}

/** Where and how a credential is used. */
export const BotSecretDestination = botSecretDestinationSchema();
export type BotSecretDestination = z.infer<typeof BotSecretDestination>;

/**
 * Wraps the destination in credentialSaved under the same options, so both schemas judge an origin
 * alike.
 */
export function botSecretSubmissionSchema(options?: BotSecretDestinationOptions) {
  return z.object({ credentialSaved: botSecretDestinationSchema(options) });
}

export const BotSecretSubmission = botSecretSubmissionSchema();
export type BotSecretSubmission = z.infer<typeof BotSecretSubmission>;

/**
 * Looks only at whether a site is given. The form of the origin is a matter for
 * botSecretDestinationSchema, whose answer depends on its options.
 */
export const BotSecretDestinationInput = Destination.refine(
  ({ origin, auth }) => auth.type === "command" || origin !== "",
  { path: ["origin"], message: "A site is required" },
);
export type BotSecretDestinationInput = z.infer<typeof BotSecretDestinationInput>;

export const BotSecretPutInput = z.object({
  botId: Id,
  destination: BotSecretDestinationInput,
  /** For a login the text that `encodeLoginSecret` makes. */
  value: SecretValue,
});
export type BotSecretPutInput = z.infer<typeof BotSecretPutInput>;

export const VaultPutInput = settingsScopeInput.extend({
  destination: BotSecretDestinationInput,
  value: SecretValue,
});
export type VaultPutInput = z.infer<typeof VaultPutInput>;

/**
 * Takes the looser stored name, so a credential whose name could not be given today can still be
 * revealed.
 */
export const VaultRevealInput = settingsScopeInput.extend({ name: StoredBotSecretName });
export type VaultRevealInput = z.infer<typeof VaultRevealInput>;

/**
 * The first match wins: a value with both fields and value comes out with fields alone, as
 * z.object drops unknown keys.
 */
export const VaultRevealed = z.union([
  z.object({
    fields: z.array(z.object({ label: z.string(), value: z.string(), hidden: z.boolean() })),
  }),
  z.object({ value: z.string() }),
]);
export type VaultRevealed = z.infer<typeof VaultRevealed>;

/** A credential as lists show it, without its value. */
export const BotSecretMetadata = z.object({
  name: StoredBotSecretName,
  origin: z.string(),
  auth: BotSecretAuth.nullable(),
  createdAt: z.string(),
  updatedAt: z.string(),
});
export type BotSecretMetadata = z.infer<typeof BotSecretMetadata>;

export const AgentSecretSchema = z.object({
  id: Id,
  name: z.string().regex(AGENT_SECRET_NAME_PATTERN),
  createdAt: z.string(),
  updatedAt: z.string(),
});
export type AgentSecret = z.infer<typeof AgentSecretSchema>;

/**
 * The name is trimmed before the pattern is applied; the value is kept exactly as sent, blanks
 * included.
 */
export const AgentSecretInputSchema = z.object({
  name: z.string().trim().regex(AGENT_SECRET_NAME_PATTERN),
  value: SecretValue,
});
export type AgentSecretInput = z.infer<typeof AgentSecretInputSchema>;

/** A request that the server sends with the named credential applied. */
export const SecretHttpRequest = z
  .object({
    name: BotSecretName,
    url: z.string().max(8192),
    method: z.enum(["GET", "POST", "PUT", "PATCH", "DELETE", "HEAD"]).default("GET"),
    body: z.string().max(100_000).optional(),
    contentType: z
      .enum(["application/json", "application/x-www-form-urlencoded", "text/plain"])
      .default("application/json"),
  })
  .refine(
    ({ body, method }) => body == null || (method !== "GET" && method !== "HEAD"),
    "This method cannot have a body",
  );
/**
 * After parsing, method and contentType are set in every request, so one without a body also
 * carries "application/json".
 */
export type SecretHttpRequest = z.infer<typeof SecretHttpRequest>;
