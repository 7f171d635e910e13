import type { Me } from "#contract/account/me.ts";
import type { ModelCatalogEntry } from "#contract/models/catalog.ts";
import type { ModelCredential } from "#contract/models/connections.ts";
import type { Translate } from "#i18n/t.ts";
import {
  chatModelChoices,
  connectedModelChoices,
  type ModelChoice,
} from "#shared/models/choices.ts";

/** The models that a bot can have, beginning with its space's default. */
export function chatModelPickerChoices(
  me: Pick<Me, "defaultProvider" | "defaultModel"> | null | undefined,
  catalog: readonly ModelCatalogEntry[],
  credentials: readonly ModelCredential[],
  currentKey: string,
  t: Translate,
): ModelChoice[] {
  const entry = catalog.find(
    ({ provider, id }) => provider === me?.defaultProvider && id === me.defaultModel,
  );
  const title = t("Space default");
  const detail = me?.defaultModel ? (entry?.label ?? me.defaultModel) : undefined;
  const [first, ...others] = chatModelChoices(
    connectedModelChoices(credentials, catalog),
    currentKey,
    detail ? `${title} (${detail})` : title,
    entry?.images,
  );
  return [{ ...first, title, detail }, ...others];
}
