import { redactSensitiveText } from "./redact.ts";

const TRUNCATED_CAUSE = "[Truncated cause]";
const MAX_CAUSES = 5;
const MAX_META_DEPTH = 5;

type Scrub = (text: string) => string;

/** Whoever has the path of a screen can watch or drive the computer. */
const screenCapability = /(\/novnc\/session\/)[^\s"')]+/g;

/** For every text that leaves the device in a report: no secrets, no addresses, no user's folder. */
export function scrubMonitoringText(text: string): string {
  return redactSensitiveText(text)
    .replace(screenCapability, "$1[screen]")
    .replace(/[a-z]:[\\/]users[\\/](?:(?![a-z]:[\\/])[^\\/\r\n])+/gi, "[user]")
    .replace(/\/(?:Users|home)\/[^/\s]+/g, "/[user]");
}

/** Queries and fragments carry tokens and what people searched for. */
export function stripMonitoringUrl(url: string): string {
  return scrubMonitoringText(url.replace(/[?#].*$/s, ""));
}

/** Only a server's own hash of a user id, by which nobody else can tell who it is. */
export function isMonitoringUserId(value: unknown): value is string {
  return typeof value === "string" && /^[0-9a-f]{64}$/.test(value);
}

/** A copy without secrets of whatever was thrown, with its causes. */
export function sanitizedError(
  thrown: unknown,
  scrub: Scrub = scrubMonitoringText,
  seen = new Set<unknown>(),
): Error {
  if (!(thrown instanceof Error)) {
    return new Error(scrub(typeof thrown === "string" ? thrown : "Unknown failure"));
  }
  if (seen.has(thrown) || seen.size === MAX_CAUSES) return new Error(TRUNCATED_CAUSE);
  seen.add(thrown);

  const copy: Error & { code?: string; meta?: unknown } = new Error(scrub(thrown.message));
  copy.name = scrub(thrown.name);
  if (thrown.stack !== undefined) copy.stack = scrub(thrown.stack);
  if ("code" in thrown && typeof thrown.code === "string") copy.code = scrub(thrown.code);
  if ("meta" in thrown && isObject(thrown.meta)) copy.meta = scrubMeta(thrown.meta, scrub, 0);
  if (thrown.cause !== undefined) copy.cause = sanitizedError(thrown.cause, scrub, seen);
  return copy;
}

const isObject = (value: unknown): value is object => typeof value === "object" && value !== null;

function scrubMeta(value: unknown, scrub: Scrub, depth: number): unknown {
  if (typeof value === "string") return scrub(value);
  if (!isObject(value)) return value;
  if (depth === MAX_META_DEPTH) return "[Truncated]";
  if (Array.isArray(value)) return value.map((each) => scrubMeta(each, scrub, depth + 1));
  return Object.fromEntries(
    Object.entries(value).map(([key, each]) => [key, scrubMeta(each, scrub, depth + 1)]),
  );
}

interface Frame {
  filename?: string;
  abs_path?: string;
  vars?: unknown;
}

/** What we know of the crash client's reports. */
export interface MonitoringEvent {
  message?: string;
  request?: { url?: string; headers?: unknown; cookies?: unknown; data?: unknown };
  user?: { id?: string | number; ip_address?: string | null };
  exception?: { values?: { value?: string; stacktrace?: { frames?: Frame[] } }[] };
  extra?: unknown;
  breadcrumbs?: unknown;
  server_name?: string;
}

/** Changes the event itself: what is left says what failed and where, not who it happened to. */
export function sanitizeMonitoringEvent<Event extends MonitoringEvent>(
  event: Event,
  userId?: string,
): Event {
  const { request } = event;
  if (request) {
    if (request.url !== undefined) request.url = stripMonitoringUrl(request.url);
    delete request.headers;
    delete request.cookies;
    delete request.data;
  }
  event.user = { ...(isMonitoringUserId(userId) && { id: userId }), ip_address: null };
  delete event.extra;
  delete event.breadcrumbs;
  delete event.server_name;
  if (event.message !== undefined) event.message = scrubMonitoringText(event.message);
  for (const exception of event.exception?.values ?? []) {
    if (exception.value !== undefined) exception.value = scrubMonitoringText(exception.value);
    exception.stacktrace?.frames?.forEach(sanitizeFrame);
  }
  return event;
}

function sanitizeFrame(frame: Frame) {
  if (frame.filename !== undefined) frame.filename = stripMonitoringUrl(frame.filename);
  if (frame.abs_path !== undefined) frame.abs_path = stripMonitoringUrl(frame.abs_path);
  delete frame.vars;
}
