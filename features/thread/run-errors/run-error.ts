import { useEffect, useMemo, useState } from "react";
import { getActiveUiLocale, t, type TextValues, type Translate, useI18n } from "#i18n/t.ts";
import { normalizeRunError, type NormalizedRunError } from "#shared/runs/run-errors.ts";

/** Within a headline a provider is called by its bare name. */
const providerNames = new Map([
  ["Your OpenRouter", "OpenRouter"],
  ["Your OpenAI", "OpenAI"],
  ["Your Anthropic", "Anthropic"],
]);

function inWords(
  text: string,
  values: TextValues | undefined,
  reset: boolean,
  translate: Translate,
): string {
  if (text === "Your model provider") return translate("Model provider");
  if (!reset && text === "{summary} Resets {date}.") return String(values?.["summary"]);
  return providerNames.get(text) ?? translate(text, values);
}

export interface RunErrorOptions {
  /** Whether the headline also tells when a limit ends. */
  reset?: boolean;
  now?: number;
  /** While drawing, the one of `useI18n`. */
  translate?: Translate;
}

/** Turns what the server stored about a failed run into what people read. */
export const describeRunError = (
  error: string,
  { reset = true, now = Date.now(), translate = t }: RunErrorOptions = {},
): NormalizedRunError =>
  normalizeRunError(
    error,
    (text, values) => inWords(text, values, reset, translate),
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
  const { t: translate } = useI18n();
  const [now, setNow] = useState(Date.now);
  const described = useMemo(
    () => (error ? describeRunError(error, { reset, now, translate }) : null),
    [error, reset, now, translate],
  );
  const resetAt = described?.resetAt;
  useEffect(() => {
    if (resetAt === undefined) return undefined;
    const wait = Math.min(Math.max(0, resetAt - Date.now()), LONGEST_WAIT_MS);
    const timer = setTimeout(() => setNow(Date.now()), wait);
    return () => clearTimeout(timer);
  }, [resetAt, now]);
  return described;
}
