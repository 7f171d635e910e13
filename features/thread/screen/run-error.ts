import { useEffect, useMemo, useState } from "react";
import { getActiveUiLocale, t, type TextValues, useI18n } from "#i18n/t.ts";
import { normalizeRunError, type NormalizedRunError } from "#shared/runs/run-errors.ts";

/** Within a headline a provider is called by its bare name. */
const providerNames = new Map([
  ["Your OpenRouter", "OpenRouter"],
  ["Your OpenAI", "OpenAI"],
  ["Your Anthropic", "Anthropic"],
]);

function inWords(text: string, values: TextValues | undefined, reset: boolean): string {
  if (text === "Your model provider") return t("Model provider");
  if (!reset && text === "{summary} Resets {date}.") return String(values?.["summary"]);
  return providerNames.get(text) ?? t(text, values);
}

export interface RunErrorOptions {
  /** Whether the headline also tells when a limit ends. */
  reset?: boolean;
  now?: number;
}

/** Turns what the server stored about a failed run into what people read. */
export const describeRunError = (
  error: string,
  { reset = true, now = Date.now() }: RunErrorOptions = {},
): NormalizedRunError =>
  normalizeRunError(
    error,
    (text, values) => inWords(text, values, reset),
    getActiveUiLocale(),
    now,
  );

/** The longest that a timer can wait. */
const LONGEST_WAIT_MS = 2_147_483_647;

/** The same, drawn again when a limit has ended and there is nothing more to say of it. */
export function useRunError(
  error: string | null | undefined,
  reset = true,
): NormalizedRunError | null {
  const { locale } = useI18n();
  const [timesUp, setTimesUp] = useState(0);
  const described = useMemo(
    () => (error ? describeRunError(error, { reset }) : null),
    // oxlint-disable-next-line react-hooks/exhaustive-deps -- the language and the time count too
    [error, reset, locale, timesUp],
  );
  const resetAt = described?.resetAt;
  useEffect(() => {
    if (resetAt === undefined) return undefined;
    const wait = Math.min(Math.max(0, resetAt - Date.now()), LONGEST_WAIT_MS);
    const timer = setTimeout(() => setTimesUp((count) => count + 1), wait);
    return () => clearTimeout(timer);
  }, [resetAt, timesUp]);
  return described;
}
