import { formatDate } from "./format-date.ts";
import { type BackupFailure, parseModelFallbackFailure } from "./model-fallback.ts";
import { readProviderError } from "./provider-error.ts";
import { isRateLimit, providerFailure, RATE_LIMIT, REJECTED_KEY } from "./provider-failure.ts";
import {
  isProviderLimit,
  type LimitPeriod,
  readProviderLimit,
  RUN_ERROR_LIMIT_MESSAGES,
} from "./provider-limit.ts";
import { fixedRunErrors, type RunErrorHelp } from "./run-error-texts.ts";

/** Puts an English text into the reader's language, its {places} filled in. */
export type Translate = (text: string, values?: Record<string, string>) => string;

/** The error of a failed run as its thread shows it. */
export interface NormalizedRunError extends RunErrorHelp {
  summary: string;
  /** What the server stored, for those who want to know more. */
  details: string;
  /** Given with the limits of a provider: "key", "credit" and "spending". */
  period?: LimitPeriod;
  /** Always in the future. */
  resetAt?: number;
}

const inEnglish: Translate = (text, values = {}) =>
  text.replace(/\{(\w+)\}/g, (place, name: string) =>
    Object.hasOwn(values, name) ? (values[name] ?? place) : place,
  );

interface Reader {
  t: Translate;
  locale: string;
  now: number;
}

/** An API key with characters that no request header can carry. */
const invalidHeader =
  /^(?:TypeError: )?(?:Headers\.append: "[\s\S]*" is an invalid header value\.|Cannot convert argument to a ByteString because the character at index \d+ has a value of \d+ which is greater than 255\.)$/;

type Explanation = Omit<NormalizedRunError, "details">;

function explainProviderError(text: string, { t, locale, now }: Reader): Explanation {
  const error = readProviderError(text);
  const provider = t(error.provider);
  const isLimit = !isRateLimit(error) && isProviderLimit(error);
  if (!isLimit) {
    const { summary, ...help } = isRateLimit(error) ? RATE_LIMIT : providerFailure(error, text);
    return { summary: t(summary, { provider }), ...help };
  }
  const limit = readProviderLimit(error, now);
  const summary = t(RUN_ERROR_LIMIT_MESSAGES[limit.kind][limit.period], { provider });
  if (limit.resetAt === undefined) return { summary, ...limit };
  const resetDay = { month: "short", day: "numeric", timeZone: "UTC" } as const;
  const date = formatDate(new Date(limit.resetAt), locale, resetDay);
  return { summary: t("{summary} Resets {date}.", { summary, date }), ...limit };
}

function backupsSummary(backups: readonly BackupFailure[]): string {
  const failed = backups.filter(({ status }) => status === "failed").length;
  if (failed === 0) return "{summary} No backup model was usable for this request.";
  return failed === backups.length
    ? "{summary} Your backup models also failed."
    : "{summary} Backup models failed or were unavailable for this request.";
}

/**
 * Says in one line what went wrong with a run, and what helps. `details` is the error that the
 * server stored: one of its own texts, or whatever a model provider answered.
 */
export function normalizeRunError(
  details: string,
  t: Translate = inEnglish,
  locale = "en-US",
  now: number = Date.now(),
): NormalizedRunError {
  const text = details.trim();
  const help = fixedRunErrors.get(text);
  if (help !== undefined) return { summary: t(text), details, ...help };
  const fallback = parseModelFallbackFailure(text);
  if (fallback !== undefined) {
    const { primaryError, backups } = fallback;
    const primary = normalizeRunError(primaryError, t, locale, now);
    const lines = backups.map((one) => `${one.provider} ${one.modelId}: ${one.reason}`);
    return {
      ...primary,
      summary: t(backupsSummary(backups), { summary: primary.summary }),
      details: [primaryError, ...lines].join("\n"),
    };
  }
  if (invalidHeader.test(text)) {
    const { summary, ...rejected } = REJECTED_KEY;
    return { summary: t(summary, { provider: t("Your model provider") }), details, ...rejected };
  }
  return { details, ...explainProviderError(text, { t, locale, now }) };
}
