/*
 * Turns the raw text of a failed run into up to four fields to display. parseRunDiagnostic cuts
 * off a leading status, reads the rest as JSON if it can, and looks for each field in several
 * places before it falls back to the wording of the message. The helpers below it check and format
 * the single values, and what they reject is left out of the result.
 */
import { asRecord } from "#shared/net/as-record.ts";
import { formatDate } from "#shared/runs/format-date.ts";
import { parseJsonObject } from "#shared/text/json-object.ts";

/** What a provider said about a failed run, for those who want to know more. */
export interface RunDiagnostic {
  status?: string;
  message?: string;
  limit?: string;
  resets?: string;
}

/** Takes whatever a provider answered: "429: {…}", bare JSON or plain text. */
export function parseRunDiagnostic(text: string, locale: string, now = Date.now()): RunDiagnostic {
  // Without a leading "429:" the prefix is empty, and the whole text goes on as the rest.
  const [prefix = "", prefixStatus] = /^\s*(\d{3})\s*:\s*/.exec(text) ?? [];
  const rest = text.slice(prefix.length);
  const record = parseJsonObject(rest) ?? {};
  const inner = asRecord(record["error"]);
  // Some answers wrap their fields in "error" and others have them at the top, so an empty or
  // missing "error" falls back to the record itself.
  const error = Object.keys(inner).length > 0 ? inner : record;
  const metadata = asRecord(error["metadata"] ?? record["metadata"]);
  // Without a message in the JSON the text itself is used. For "500: []" that is "[]", which
  // plainMessage strips to nothing, so no message is returned.
  const message = plainMessage(typeof error["message"] === "string" ? error["message"] : rest);

  const status = statusOf(prefixStatus ?? record["status"] ?? record["code"] ?? error["code"]);
  const limit = periodIn(error["limit"]) ?? periodIn(metadata["limit"]) ?? periodIn(message);
  // The fields come first. Only without them is the first date after "reset" or "resets" taken
  // from the message.
  const resets = resetTime(
    error["reset_at"] ??
      error["reset"] ??
      metadata["reset_at"] ??
      metadata["reset"] ??
      /\bresets?\b\D*?(\d{4}-\d\d-\d\d(?:T[\d:.]+Z)?)/i.exec(message)?.[1],
    locale,
    now,
  );
  // Fields without a value are left out entirely, so callers see no keys set to undefined.
  return {
    ...(status !== undefined && { status }),
    ...(message && { message }),
    ...(limit !== undefined && { limit }),
    ...(resets !== undefined && { resets }),
  };
}

const plainMessage = (text: string) => text.replaceAll(/[{}[\]"“”]/g, "").trim();

function statusOf(value: unknown): string | undefined {
  // Text such as "402" becomes a number. Blank text stays text and fails the integer check below,
  // as does a code like 42 that lies outside 100 to 599.
  const status = typeof value === "string" && value.trim() ? Number(value) : value;
  const isStatus = Number.isInteger(status) && Number(status) >= 100 && Number(status) <= 599;
  return isStatus ? String(status) : undefined;
}

const periodIn = (value: unknown): string | undefined =>
  typeof value === "string"
    ? /\b(?:daily|weekly|monthly)\b/i.exec(value)?.[0].toLowerCase()
    : undefined;

function resetTime(value: unknown, locale: string, now: number): string | undefined {
  if (typeof value !== "string") return undefined;
  // Takes a plain date or one with a UTC time ending in Z, and keeps the day for the comparison
  // below.
  const day = /^(\d{4}-\d\d-\d\d)(?:T[\d:.]+Z)?$/.exec(value)?.[1];
  const time = new Date(value);
  // Must come before toISOString, which throws on an invalid date such as one in month 13.
  if (!day || Number.isNaN(time.getTime()) || time.getTime() <= now) return undefined;
  // JavaScript makes 1 May of 31 April.
  if (!time.toISOString().startsWith(day)) return undefined;
  return formatDate(time, locale, { dateStyle: "medium", timeStyle: "short" });
}
