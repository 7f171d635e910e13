import { isRecord } from "#contract/record.ts";
import { asRecord } from "./as-record.ts";

/** The longest wait that a server can impose. */
export const MAX_RETRY_AFTER_MS = 300_000;

const networkFailureMessage =
  /^(?:failed to fetch|load failed|fetch failed|network ?error|network request failed)|networkerror when attempting|could not connect to the server|internet connection appears to be offline/i;

const socketErrorCodes = new Set([
  "ECONNREFUSED",
  "ECONNRESET",
  "ENOTFOUND",
  "EAI_AGAIN",
  "EHOSTUNREACH",
  "ENETUNREACH",
  "ETIMEDOUT",
]);

/** Traces of code, of a protocol or of a parser, which tell a person nothing. */
const technicalMessages = [
  /\[(?:body|query|params|headers)(?:\.[^\]]*)?\]/,
  /\wException\b/,
  /^\w*Error:/,
  /\(at \S+:\d+|\bat \S+ \(\S+:\d+(?::\d+)?\)|\.(?:swift|kt|java|mm?|[cm]?[jt]sx?):\d+/,
  /^\s*[[{]/,
  /^rpc \S+ failed|\(\d{3}\)|\bstatus(?: code)? \d{3}\b/i,
  /\bE(?:CONN[A-Z]+|TIMEDOUT|NOTFOUND|AI_AGAIN|PIPE|HOSTUNREACH|NETUNREACH)\b/,
  /^[A-Z][A-Z0-9]*(?:_[A-Z0-9]+)+$/,
  /\d bytes\b/,
  /unexpected token|is not a function|cannot read propert|undefined is not|null is not an object|json parse error/i,
  /^input validation failed\b/i,
  /^failed to execute '/i, // a browser refuses what it was given
];

const isError = (value: unknown): value is Error => value instanceof Error;

/** The failure and at most three causes, as far as each is of the kind asked for. */
function chain<Link extends object>(failure: unknown, isLink: (value: unknown) => value is Link) {
  const links: Link[] = [];
  for (let link = failure; isLink(link) && links.length < 4;) {
    links.push(link);
    link = "cause" in link ? link.cause : undefined;
  }
  return links;
}

export function isNetworkFailure(failure: unknown): boolean {
  return chain(failure, isError).some(
    (link) =>
      networkFailureMessage.test(link.message.trim()) ||
      ("code" in link && typeof link.code === "string" && socketErrorCodes.has(link.code)),
  );
}

const hasName = (link: object, name: string) => "name" in link && link.name === name;

/** Given up by a time-out or by whoever asked. */
export function isAbandonedRequest(failure: unknown): boolean {
  return chain(failure, isRecord).some(
    (link) => hasName(link, "TimeoutError") || hasName(link, "AbortError"),
  );
}

export function isConnectionFailure(failure: unknown): boolean {
  return isNetworkFailure(failure) || isAbandonedRequest(failure);
}

export function isUnreachableStatus(status: number): boolean {
  return status >= 502 && status <= 504;
}

/** A time-out counts, a cancellation doesn't: it says nothing about the server. */
export function isServerUnreachable(failure: unknown): boolean {
  if (isNetworkFailure(failure)) return true;
  return chain(failure, isError).some(
    (link) =>
      hasName(link, "TimeoutError") ||
      ("status" in link && typeof link.status === "number" && isUnreachableStatus(link.status)),
  );
}

export function isTechnicalErrorMessage(message: string): boolean {
  return technicalMessages.some((pattern) => pattern.test(message));
}

export function userErrorMessage(
  failure: unknown,
  texts: { offline: string; fallback: string },
): string {
  if (isServerUnreachable(failure)) return texts.offline;
  const message = isError(failure) ? failure.message : failure;
  const candidate = typeof message === "string" ? message.trim() : "";
  return candidate && !isTechnicalErrorMessage(candidate) ? candidate : texts.fallback;
}

/** Leave the password out where none is asked for. */
export function credentialIssue(credentials: {
  email: string;
  password?: string;
}): "email" | "password" | null {
  if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(credentials.email.trim())) return "email";
  return credentials.password === "" ? "password" : null;
}

/** What to show for the body of a refused sign-in. */
export function authErrorMessage(
  body: unknown,
  texts: { email: string; password: string; fallback: string },
): string {
  const { code, message: given } = asRecord(body);
  const message = typeof given === "string" ? given : "";
  if (code !== "VALIDATION_ERROR") {
    return message && !isTechnicalErrorMessage(message) ? message : texts.fallback;
  }
  const fields = Array.from(message.matchAll(/\[body\.(\w+)/g), ([, field]) => field);
  if (fields.includes("email")) return texts.email;
  return fields.includes("password") ? texts.password : texts.fallback;
}

export function errorStatus(failure: unknown): number | undefined {
  const status = isRecord(failure) ? failure.status : undefined;
  return typeof status === "number" && Number.isInteger(status) ? status : undefined;
}

export function isUnauthorizedError(failure: unknown): boolean {
  return errorStatus(failure) === 401;
}

/** Also true without any failure, so that a poll goes on after a success. */
export function isRetryableError(failure?: unknown): boolean {
  const status = errorStatus(failure);
  return status === undefined || status < 400 || status >= 500 || status === 429 || status === 408;
}

/** The wait in milliseconds that a "retry-after" header asks for, as seconds or as a date. */
export function parseRetryAfter(
  header: string | null | undefined,
  now = Date.now(),
): number | undefined {
  const text = header?.trim();
  if (!text) return undefined;
  const wait = /^\d+$/.test(text) ? Number(text) * 1000 : Date.parse(text) - now;
  return Number.isFinite(wait) ? Math.min(Math.max(wait, 0), MAX_RETRY_AFTER_MS) : undefined;
}

/** The server's hint can lengthen the caller's own wait, never shorten it. */
export function retryDelayMs(failure: unknown, ownDelay: number): number {
  const hint = isRecord(failure) ? failure.retryAfterMs : undefined;
  if (typeof hint !== "number" || !Number.isFinite(hint) || hint < 0) return ownDelay;
  return Math.min(Math.max(hint, ownDelay), MAX_RETRY_AFTER_MS);
}
