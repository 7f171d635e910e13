/*
 * Turns a normalized run error into the words around it: a label for the button that mends it and
 * a sentence on what happened. Both functions depend only on their arguments, so a component can
 * pass the translator from its hook and a test the plain `t`.
 */
import type { t as translate } from "#i18n/t.ts";
import type { LimitPeriod } from "#shared/runs/provider-limit.ts";
import type { NormalizedRunError } from "#shared/runs/run-errors.ts";

type Translate = typeof translate;

/** Names the button that leads to where the error can be mended. Null where nothing helps. */
export function runErrorActionLabel(
  t: Translate,
  { recovery, kind }: Pick<NormalizedRunError, "recovery" | "kind">,
): string | null {
  // The recovery is looked at before the kind, so a "model" recovery gives this label whatever the
  // kind is.
  if (recovery === "model") return t("Change model");
  if (recovery !== "connection") return null;
  // Only a refused key is replaced; a connection error of another kind, or of none, asks for a
  // model to be added.
  return kind === "auth" ? t("Replace key") : t("Add Model");
}

/**
 * Typed as a Record, so a new period doesn't compile until it has its sentence here.
 */
const limitOfKey: Record<LimitPeriod, string> = {
  daily: "This bot's reply stopped at its key's daily limit. Your own key has its own limits.",
  weekly: "This bot's reply stopped at its key's weekly limit. Your own key has its own limits.",
  monthly: "This bot's reply stopped at its key's monthly limit. Your own key has its own limits.",
  none: "This bot's reply stopped at its key's usage limit. Your own key has its own limits.",
};

const limitOfProvider: Record<LimitPeriod, string> = {
  daily: "The bot couldn't reply because its provider's daily limit was reached.",
  weekly: "The bot couldn't reply because its provider's weekly limit was reached.",
  monthly: "The bot couldn't reply because its provider's monthly limit was reached.",
  none: "The bot couldn't reply because its provider's usage limit was reached.",
};

/** What lies behind the headline. */
export function runErrorWhatHappened(
  t: Translate,
  { kind, period = "none" }: Pick<NormalizedRunError, "kind" | "period">,
): string {
  switch (kind) {
    case "key":
      // An error without a period counts as "none", so kind "key" alone gives the sentence about
      // the usage limit.
      return t(limitOfKey[period]);
    case "credit":
    case "spending":
      return t(limitOfProvider[period]);
    case "rate":
      return t("The provider received too many requests to answer this bot.");
    case "auth":
      return t("The provider refused the key this bot used for its reply.");
    case "model":
      return t("The provider couldn't serve the model selected for this bot.");
    // These kinds have no sentence of their own and share the general one below with errors of no
    // known kind.
    case "access":
    case "context":
    case "output":
    case undefined:
      break;
  }
  return t("The bot couldn't finish its reply. Technical details includes the reported error.");
}
