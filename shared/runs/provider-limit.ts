/*
 * Recognises errors that mean a limit on a key, credit or spending, and reads its kind, its period
 * and when it ends. `isProviderLimit` answers yes or no; `readProviderLimit` takes that yes for
 * granted, and falls back to "spending" and "none" when the text gives no hint. The message table
 * covers each pair of kind and period, so a lookup with both finds a text.
 */
import type { ProviderError } from "./provider-error.ts";

export type LimitKind = "key" | "credit" | "spending";
export type LimitPeriod = "none" | "daily" | "weekly" | "monthly";

export const RUN_ERROR_LIMIT_MESSAGES: Readonly<
  Record<LimitKind, Readonly<Record<LimitPeriod, string>>>
> = {
  key: {
    none: "{provider} key hit its limit.",
    daily: "{provider} key hit its daily limit.",
    weekly: "{provider} key hit its weekly limit.",
    monthly: "{provider} key hit its monthly limit.",
  },
  credit: {
    none: "{provider} reached its credit limit.",
    daily: "{provider} reached its daily credit limit.",
    weekly: "{provider} reached its weekly credit limit.",
    monthly: "{provider} reached its monthly credit limit.",
  },
  spending: {
    none: "{provider} reached its spending limit.",
    daily: "{provider} reached its daily spending limit.",
    weekly: "{provider} reached its weekly spending limit.",
    monthly: "{provider} reached its monthly spending limit.",
  },
};

/**
 * A word such as "billing" isn't enough alone: "limit", "exceed" or the like has to follow within
 * 40 characters.
 */
const limit =
  /\b(?:daily|weekly|monthly|usage)[\s\S]{0,30}limit|\b(?:quota|insufficient[_ ](?:quota|credits?|funds|balance)|credit[_ ]balance|(?:no|out of|more) credits?)\b|(?:key|credit|spend|spending|budget|billing)[\s\S]{0,40}(?:limit|exceed|exhaust|insufficient)|(?:limit|insufficient)[\s\S]{0,30}(?:credit|spend|budget)/i;

export function isProviderLimit({ status, haystack }: ProviderError): boolean {
  // 402 is the HTTP status for a required payment, so it needs no wording.
  return status === 402 || limit.test(haystack);
}

/**
 * The period may come before the limit ("daily spending limit"), after it in the same sentence
 * ("limit is weekly") or as "per day"; each form has its own group.
 */
const period =
  /\b(daily|weekly|monthly)\b(?:\s+\w+){0,2}\s+(?:limit|quota|cap|budget)|\b(?:limit|quota)\b[^.]{0,20}?\b(daily|weekly|monthly)\b|\bper[ -](day)\b/i;

function limitPeriod(message: string): LimitPeriod {
  const [, before, after, perDay] = period.exec(message) ?? [];
  // "day" is no `LimitPeriod`, so a match of the third group becomes "daily".
  const word = perDay === undefined ? (before ?? after)?.toLowerCase() : "daily";
  return word === "daily" || word === "weekly" || word === "monthly" ? word : "none";
}

function limitKind({ metadata, haystack }: ProviderError): LimitKind {
  const source = metadata.limit_source;
  // A source named by the provider outweighs the wording: with `limit_source` "account", even "key
  // limit hit" isn't a limit of the key.
  const isOfKey =
    typeof source === "string" && source !== ""
      ? source.includes("key_limit")
      : /key[_ ]limit|\bkey\b[^.]{0,30}\blimit\b/i.test(haystack);
  if (isOfKey) return "key";
  return /credit|insufficient_quota/i.test(haystack) ? "credit" : "spending";
}

const reset = /\bresets?(?:\s+at|\s+on)?\s*[:=]?\s*(\d{4}-\d{2}-\d{2}(?:T[\d:.]+Z)?)/i;

/** When the limit ends, unless the date is impossible or has passed. */
function resetTime({ message, metadata }: ProviderError, now: number): number | undefined {
  // A date in the message comes before those in the metadata.
  const date = reset.exec(message)?.[1] ?? metadata.reset_at ?? metadata.reset;
  // Numbers and other date formats are dropped. A time must end in Z, and a bare date is read as
  // midnight UTC, so the result doesn't depend on the local time zone.
  if (typeof date !== "string" || !/^\d{4}-\d{2}-\d{2}(?:T[\d:.]+Z)?$/i.test(date))
    return undefined;
  // A month 13 gives NaN, for which `time > now` is false; that also keeps `toISOString` from
  // throwing.
  const time = Date.parse(date);
  // Some engines read the 30th of February as a day in March.
  const isReal = time > now && new Date(time).toISOString().startsWith(date.slice(0, 10));
  return isReal ? time : undefined;
}

export interface ProviderLimit {
  kind: LimitKind;
  period: LimitPeriod;
  /**
   * Another key can lift a key's limit, so that leads to the connection; the other kinds suggest
   * another model.
   */
  recovery: "model" | "connection";
  resetAt?: number;
}

export function readProviderLimit(error: ProviderError, now: number): ProviderLimit {
  const kind = limitKind(error);
  const resetAt = resetTime(error, now);
  return {
    kind,
    period: limitPeriod(error.message),
    recovery: kind === "key" ? "connection" : "model",
    ...(resetAt !== undefined && { resetAt }),
  };
}
