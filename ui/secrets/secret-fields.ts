import { commandVariableName } from "#contract/tools/command-variables.ts";
import type { BotSecretAuth } from "#contract/tools/secrets.ts";
import { t as translate, type Translate } from "#i18n/t.ts";
import { noStoredPassword } from "#platform/input/autofill.ts";
import { showAddress } from "#shared/text/hidden-characters.ts";

interface OfKind {
  auth: { type: BotSecretAuth["type"] };
}

/** For a code from a message, which the phone then offers. */
export const codeTraits = {
  textContentType: "oneTimeCode",
  autoComplete: "one-time-code",
} as const;

/**
 * A password manager knows only the app's address: it would fill in the password of the person's own
 * account, and "Save" would send that to a bot or another site.
 */
const foreignTraits = { textContentType: "none", autoComplete: noStoredPassword } as const;

/** For a masked field. Without a destination, a bot that names no other purpose asks for a code. */
export const secretFieldTraits = (purpose?: string | null, destination?: OfKind | null) =>
  destination || purpose === "password" || purpose === "api_key" ? foreignTraits : codeTraits;

/** For a field of a website login. */
export const loginFieldTraits = (hidden: boolean) =>
  hidden ? foreignTraits : ({ textContentType: "none", autoComplete: "off" } as const);

/** Where a secret goes, in one line. */
export function secretDestinationLabel(
  destination: OfKind & { name: string; origin: string },
  t: Translate = translate,
) {
  const { name, origin, auth } = destination;
  return auth.type === "command"
    ? `${t("Command variable")} $${commandVariableName(name)}`
    : showAddress(origin);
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
