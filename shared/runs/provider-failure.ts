/*
 * Turns a parsed provider error into a message template and, where one fits, a kind and a recovery
 * hint. Status codes, the named parameter and the wording feed an ordered table, and the first row
 * that applies gives the answer. Rate limits and spending limits share much of their wording, so
 * `isRateLimit` is a separate check that callers make before they turn to the table. A summary may
 * still hold `{provider}`, which is filled in when the caller translates it.
 */
import type { ProviderError } from "./provider-error.ts";
import {
  MODEL_CONTEXT_TOO_SMALL_ERROR,
  MODEL_OUTPUT_LIMIT_ERROR,
  type RunErrorHelp,
} from "./run-error-texts.ts";

export interface ProviderFailure extends RunErrorHelp {
  /** In English, with a place for the provider. */
  summary: string;
}

export const REJECTED_KEY: ProviderFailure = {
  summary: "{provider} rejected the API key. Check your connection settings.",
  kind: "auth",
  recovery: "connection",
};

export const RATE_LIMIT: ProviderFailure = {
  summary: "{provider} is rate limiting requests. Try again shortly.",
  kind: "rate",
};

const rateLimit = /rate[_ -]limit|too many requests|resource[_ ]?exhausted|request limit reached/i;
/**
 * Any of these words makes a "too many requests" answer suspect, since it may be about money.
 */
const money =
  /insufficient[_ ](?:quota|balance)|credits?|funds|spend|budget|billing|openrouter_key_limit/i;

/** Providers also answer "too many requests" to those who have run out of money. */
export function isRateLimit({ status, haystack }: ProviderError): boolean {
  // A 413 is about the size of the request, so it isn't a rate limit even if the text says so:
  // waiting wouldn't help. Without a 429, the words have to say it.
  if (status === 413 || (status !== 429 && !rateLimit.test(haystack))) return false;
  // Requests or tokens per minute settle it despite talk of money: a 429 with "insufficient_quota
  // tpm" is a rate limit, one with "insufficient_quota" alone is not.
  return !money.test(haystack) || /\b(?:rpm|tpm)\b/i.test(haystack);
}

/**
 * Matched against the whole parameter name: `max_tokens`, `max_completion_tokens` or
 * `max_output_tokens`.
 */
const outputTokens = /^max_(?:completion_|output_)?tokens$/;

const tooLong =
  /context[_ -](?:length|window)|maximum context|exceeds the model context|prompt is too long|too many tokens|request too large/i;

const rejectedKey =
  /(?:invalid|incorrect)[_ -](?:api[_ -])?key|api[_ -]?key[_ -](?:invalid|expired)|authentication_error|\bauthentication token has expired\b/i;

/**
 * A 401 is enough by itself. A 403 may also mean that the model is off limits, so it needs a word
 * about keys or authorization: "Invalid API key" passes, while "Forbidden" falls through to the
 * row for denied access.
 */
function isRejectedKey({ status, haystack }: ProviderError): boolean {
  if (status === 401) return true;
  const isRefused = status === 403 || rejectedKey.test(haystack);
  // This narrows only the 403s, because whatever `rejectedKey` matches already contains "auth",
  // "invalid" or "key".
  return isRefused && /auth|unauthorized|invalid|key/i.test(haystack);
}

/**
 * The words may stand up to 80 characters after "model" but not beyond the end of a sentence; a
 * dot inside a model's name doesn't end one. The lookahead keeps "Unsupported model parameter"
 * from counting as an unsupported model.
 */
const noSuchModel =
  /^(?:unsupported|unknown|unrecognized)[ _-]model\b(?![ :]+(?:parameters?|fields?|options?|settings?)\b)|\bmodel\b(?:(?!\.\s)[\s\S]){0,80}?\b(?:not found|does not exist|unavailable|not available|not supported|isn['\u2019]t supported|(?:is|has been) deprecated|does(?: not|n['\u2019]t) support)\b|\bnot supported (?:with|by|for) (?:this|the) model\b/i;

function isUnusableModel({ status, haystack, message, param }: ProviderError): boolean {
  if (status === 404 || status === 410 || param === "model") return true;
  // A code like this counts whatever the status, so "500: code model_not_found" is about the
  // model.
  if (/model[_ -]not[_ -](?:found|supported)/i.test(haystack)) return true;
  // Prose is weaker evidence: from 500 up it is ignored, and "500: The model does not exist" ends
  // as the general error.
  return (status === undefined || status < 500) && noSuchModel.test(message);
}

const overloaded = /overload|over capacity|temporarily unavailable|service unavailable/i;

const unreachable =
  /ECONNREFUSED|connection refused|ENOTFOUND|getaddrinfo|EHOSTUNREACH|ENETUNREACH|EAI_AGAIN/i;

/**
 * Dropped connections count as slowness too. The row for `unreachable` comes earlier, so "fetch
 * failed" along with ECONNREFUSED is reported as unreachable.
 */
const tooSlow =
  /timed?[_ -]?out|timeout|ETIMEDOUT|stream ended|\bterminated\b|socket hang up|ECONNRESET|connection reset|fetch failed|network error/i;

/**
 * Anchored at the start and case-sensitive, so an error that merely quotes such a phrase further
 * on doesn't match.
 */
const unusableAnswer =
  /^(?:Provider (?:finish_reason|stopped with): |Unhandled stop reason: |Provider returned an empty response\b|Failed to parse tool call arguments as JSON\b|Tool call validation failed\b|The model refused to complete the request\b|This request (?:triggered restrictions on [^\n.]{1,80} and )?was blocked (?:under|as it seems to violate) Anthropic's )/;

/**
 * `text` is the error as a whole, which only the last row of the table reads; the others use the
 * parsed fields.
 */
type Applies = (error: ProviderError, text: string) => boolean;

const hasStatus =
  (...statuses: readonly number[]): Applies =>
  ({ status }) =>
    status !== undefined && statuses.includes(status);

/**
 * Either is enough: "overloaded" counts without a status, and a 503 counts without the word.
 */
const hasStatusOrText =
  (statuses: readonly number[], text: RegExp): Applies =>
  (error, whole) =>
    hasStatus(...statuses)(error, whole) || text.test(error.haystack);

/** The first that applies counts: each takes for granted that those above it don't. */
const failures: readonly (readonly [Applies, ProviderFailure])[] = [
  [
    ({ param }) => typeof param === "string" && outputTokens.test(param),
    { summary: MODEL_CONTEXT_TOO_SMALL_ERROR, kind: "context", recovery: "model" },
  ],
  [
    hasStatusOrText([413], tooLong),
    {
      summary:
        "This conversation is too long for the model. Retrying won't help. Start a new chat or shorten your message.",
      kind: "context",
    },
  ],
  [hasStatus(429), RATE_LIMIT],
  [isRejectedKey, REJECTED_KEY],
  [
    ({ status, code }) => status === 403 || code === "model_terms_required",
    { summary: "{provider} denied access to this model.", kind: "access", recovery: "model" },
  ],
  [
    isUnusableModel,
    { summary: "{provider} can't run this model.", kind: "model", recovery: "model" },
  ],
  [
    hasStatusOrText([502, 503, 529], overloaded),
    { summary: "{provider} is overloaded right now. Try again in a moment." },
  ],
  [
    ({ message, haystack }) =>
      /^connection error\.?$/i.test(message.trim()) || unreachable.test(haystack),
    { summary: "{provider} couldn't be reached. Check that it's running." },
  ],
  [
    hasStatusOrText([408, 504], tooSlow),
    { summary: "{provider} took too long to respond. Try again." },
  ],
  [
    ({ message }, text) =>
      text === MODEL_OUTPUT_LIMIT_ERROR || [text, message].some((one) => unusableAnswer.test(one)),
    {
      summary: "The model returned an unusable response. Try again.",
      kind: "output",
      recovery: "model",
    },
  ],
];

/** What a provider's refusal means when it is neither too many requests nor a limit on spending. */
export function providerFailure(error: ProviderError, text: string): ProviderFailure {
  const found = failures.find(([applies]) => applies(error, text));
  // When no row applies, the reader gets a general sentence without kind or recovery.
  return found?.[1] ?? { summary: "The model provider returned an error." };
}
