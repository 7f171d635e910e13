/**
 * Removes secrets in two ways: a chain of patterns for free text, and a walk through nested values
 * that judges each key by its name. The walk hands strings under harmless keys, and the texts of
 * errors, to the same chain, so both ways share their patterns and their placeholder.
 */
const REDACTED = "[Redacted]";

const secretWord = "(?:password|secret|token|authorization|api_?key)";
/**
 * The wider form allows other characters around the word but no quote or backslash, so a match
 * can't run past the end of one JSON key.
 */
const secretKey = `(?:passwd|email|cookie|[^"\\\\]*${secretWord}[^"\\\\]*)`;

/** The part after "@" is optional so that a long run without one is read once, not from each letter. */
const emailAddress = /\b[\w.%+-]+(@[\w.-]+\.[a-z]{2,}\b)?/gi;
/**
 * Escaped pairs are stepped over, so the value "a\"b" is taken whole and doesn't end at its inner
 * quote.
 */
const jsonField = new RegExp(`"(${secretKey})"\\s*:\\s*"(?:[^"\\\\]|\\\\[^])*"`, "gi");
const bearer = /\bBearer\s+[^\s"',;&]+/gi;
const namedSecret = new RegExp(`\\b(\\w*${secretWord}\\w*)\\s*[:=]\\s*\\S+`, "gi");

/** Keys of model and app providers, and JSON Web Tokens. */
const secretShapes =
  /\b(?:(?:sk-(?:or-v1-)?|xai-|gsk_|AIza)[\w-]{8,}|eyJ[\w-]+\.[\w-]+\.[\w-]+|(?:ak|hf)_[A-Za-z0-9]+)\b/g;

export function redactSensitiveText(text: string): string {
  // The bearer pattern has to run before the one for named secrets, which takes just one word
  // after the colon. In "authorization: bearer abc.def" that word would be "bearer", and the token
  // after it would stay.
  return text
    .replace(emailAddress, (run: string, host?: string) => (host ? REDACTED : run))
    .replace(jsonField, `"$1":"${REDACTED}"`)
    .replace(bearer, `Bearer ${REDACTED}`)
    .replace(namedSecret, `$1=${REDACTED}`)
    .replace(secretShapes, REDACTED);
}

const hiddenKeys = new Set(
  [
    ["email", "prompt", "message", "messages", "body", "content", "text", "blocks", "parts"],
    ["input", "output", "stdout", "stderr", "arguments", "transcript", "completion", "html"],
    ["markdown", "query", "rawheaders", "headers", "passwd", "api_key"],
  ].flat(),
);
const hiddenWord = /password|secret|token|authorization|cookie|credential|apikey/;
const counters = new Set(["requestedmaxtokens", "effectivemaxtokens"]);

/**
 * Hyphens go but underscores stay, so "max-tokens" becomes "maxtokens" and is hidden for
 * containing "token". The two counters are let through only as whole numbers from zero up.
 */
function isHidden(key: string, value: unknown) {
  const name = key.toLowerCase().replace(/[^a-z0-9_]/g, "");
  const isCount = Number.isSafeInteger(value) && Number(value) >= 0;
  if (isCount && counters.has(name.replaceAll("_", ""))) return false;
  return hiddenKeys.has(name) || hiddenWord.test(name);
}

/** A copy without secrets and without what people wrote, for logs of values. */
export function redactBindings(value: unknown, seen = new Set<object>()): unknown {
  if (typeof value === "string") return redactSensitiveText(value);
  if (typeof value !== "object" || value === null) return value;
  // Objects stay in the set after their visit, so a second reference to one also reads
  // "[Circular]", even without a loop.
  if (seen.has(value)) return "[Circular]";
  seen.add(value);
  if (Array.isArray(value)) return value.map((each) => redactBindings(each, seen));
  if (value instanceof Date) return value;
  if (value instanceof Error) {
    return {
      name: value.name || "Error",
      message: redactSensitiveText(value.message),
      ...(value.stack && { stack: redactSensitiveText(value.stack) }),
      ...(value.cause !== undefined && { cause: redactBindings(value.cause, seen) }),
    };
  }
  return Object.fromEntries(
    Object.entries(value).map(([key, each]) => [
      key,
      isHidden(key, each) ? REDACTED : redactBindings(each, seen),
    ]),
  );
}
