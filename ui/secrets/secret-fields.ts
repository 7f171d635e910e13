import { commandVariableName } from "#contract/tools/command-variables.ts";
import type { BotSecretAuth } from "#contract/tools/secrets.ts";
import { t } from "#i18n/t.ts";

/**
 * For a secret of a bot or of another site. A password manager knows only the app's address: it would
 * offer the password of the person's own account, and "Save" would send it away.
 */
export const secretFieldTraits = { textContentType: "none", autoComplete: "off" } as const;

/** For the confirmation of one's own identity. */
export const ownPasswordTraits = {
  textContentType: "password",
  autoComplete: "current-password",
} as const;
export const ownCodeTraits = {
  textContentType: "oneTimeCode",
  autoComplete: "one-time-code",
} as const;

interface OfKind {
  auth: { type: BotSecretAuth["type"] };
}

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
