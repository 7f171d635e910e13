import type { ModelCatalogEntry } from "#contract/models/catalog.ts";
import { canonicalPiProviderId } from "#contract/models/provider-ids.ts";
import { matchesSearchQuery } from "../roster/search.ts";

export const POPULAR_MODEL_PROVIDER_IDS: readonly string[] = [
  "openai-codex",
  "anthropic",
  "openai",
  "openrouter",
  "google",
];

/** Former ids of one provider's models, in normalised form. */
const deepseekAliases = new Map([
  ["deepseekv41flash", "deepseek-flash"],
  ["deepseekv4pro", "deepseek-v4-pro"],
]);

/** "Model-X 2.1" and "modelx21" come out alike. */
const normalised = (text: string) => text.toLowerCase().replace(/[^a-z0-9]+/g, "");

export const isSameProvider = (one: string, other: string): boolean =>
  canonicalPiProviderId(one) === canonicalPiProviderId(other);

export const providerNameOf = (
  entry: Pick<ModelCatalogEntry, "provider" | "providerName">,
): string => entry.providerName ?? entry.provider;

const isSelectable = (entry: ModelCatalogEntry, provider: string) =>
  !entry.placeholder && isSameProvider(entry.provider, provider);

/** The provider's entries that can be chosen. */
export const selectableModels = (catalog: readonly ModelCatalogEntry[], provider: string) =>
  catalog.filter((entry) => isSelectable(entry, provider));

/** The catalogue's id for a typed or saved one. A model that it doesn't list stays as typed. */
export function resolveSelectableModelId(
  catalog: readonly ModelCatalogEntry[],
  provider: string,
  typedId: string,
): string {
  const typed = typedId.trim();
  const wanted = normalised(typed);
  // Without a Latin letter or a digit the id would match every label in another script.
  if (wanted === "") return typed;
  const alias = provider === "deepseek" ? deepseekAliases.get(wanted) : undefined;
  if (alias && alias !== typed) return alias;

  // Lists resolve each of their hundreds of entries, so the usual case has to be quick.
  if (catalog.some((entry) => entry.id === typed && isSelectable(entry, provider))) return typed;
  const models = selectableModels(catalog, provider);
  const byId = models.filter(({ id }) => normalised(id) === wanted);
  const byLabel = models.filter(
    (model) => normalised(model.label) === wanted && !byId.includes(model),
  );
  return [byId, byLabel].find((matches) => matches.length === 1)?.[0]?.id ?? typed;
}

/** The wanted model if the provider has it, else its recommended one, else its first. */
export function pickCatalogModelId(
  catalog: readonly ModelCatalogEntry[],
  provider: string,
  wanted: string | null | undefined,
): string {
  const entries = catalog.filter((entry) => isSameProvider(entry.provider, provider));
  const withId = (id: string | null | undefined) =>
    id ? entries.find((entry) => entry.id === id) : undefined;
  const picked =
    withId(wanted) ??
    withId(wanted?.split("/").at(-1)) ??
    entries.find(({ recommended }) => recommended) ??
    entries[0];
  return picked?.id ?? "";
}

export function filterModelCatalog(
  catalog: readonly ModelCatalogEntry[],
  search: string,
): readonly ModelCatalogEntry[] {
  if (search.trim() === "") return catalog;
  return catalog.filter((entry) =>
    matchesSearchQuery(search, entry.label, entry.id, providerNameOf(entry)),
  );
}

/** Lets a list keep the selected provider on the screen while a search hides it. */
export function selectedProviderOutsideSearchResults<Item extends { provider: string }>(
  shown: readonly Item[],
  all: readonly Item[],
  selectedProvider: string,
): Item | undefined {
  const isSelected = ({ provider }: Item) => provider === canonicalPiProviderId(selectedProvider);
  return shown.some(isSelected) ? undefined : all.find(isSelected);
}

export function popularModelProvidersFirst<Item>(
  items: readonly Item[],
  providerOf: (item: Item) => string,
): Item[] {
  function rank(item: Item) {
    const place = POPULAR_MODEL_PROVIDER_IDS.indexOf(providerOf(item));
    return place === -1 ? POPULAR_MODEL_PROVIDER_IDS.length : place;
  }
  return items.toSorted((one, other) => rank(one) - rank(other));
}
