import { commandVariableName } from "#contract/tools/command-variables.ts";
import type { BotSecretAuth } from "#contract/tools/secrets.ts";
import { t } from "#i18n/t.ts";

const passwordHints = { textContentType: "password", autoComplete: "current-password" } as const;
const noHints = { textContentType: "none", autoComplete: "off" } as const;
const codeHints = { textContentType: "oneTimeCode", autoComplete: "one-time-code" } as const;

interface OfKind {
  auth: { type: BotSecretAuth["type"] };
}

/** The autofill hints of a field for a secret. `purpose` is that of a bot's request for one. */
export function secretFieldTraits(purpose?: string | null, destination?: OfKind | null) {
  const kind = destination?.auth.type;
  if (kind === "login" || (purpose === "password" && kind !== "command")) return passwordHints;
  return destination || purpose === "api_key" ? noHints : codeHints;
}

export const loginFieldTraits = (hidden: boolean) => (hidden ? passwordHints : noHints);

/** Where a secret goes, in one line. */
export function secretDestinationLabel(destination: OfKind & { name: string; origin: string }) {
  const { name, origin, auth } = destination;
  if (auth.type === "command") return `${t("Command variable")} $${commandVariableName(name)}`;
  return (auth.type === "login" && hostOf(origin)) || origin;
}

function hostOf(origin: string): string {
  try {
    return new URL(origin).host;
  } catch {
    return "";
  }
}

/** A field of a website login while it is edited. The stored form has no `id`. */
export interface LoginFieldRow {
  id: number;
  label: string;
  value: string;
  hidden: boolean;
}

export function emptyLoginField(rows: readonly LoginFieldRow[]): LoginFieldRow {
  return { id: Math.max(-1, ...rows.map(({ id }) => id)) + 1, label: "", value: "", hidden: true };
}
