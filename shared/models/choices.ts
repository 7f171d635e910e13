import type { ModelCatalogEntry } from "#contract/models/catalog.ts";
import { withConnectionName } from "#contract/models/connection-names.ts";
import type { ModelCredential } from "#contract/models/connections.ts";
import { canonicalPiProviderId } from "#contract/models/provider-ids.ts";
import { matchesSearchQuery } from "../roster/search.ts";
import { providerNameOf, resolveSelectableModelId, selectableModels } from "./catalog.ts";

/** More choices than this get a screen with a search in place of a menu. */
export const MODEL_SEARCH_THRESHOLD = 10;

/** One model that can be picked. */
export interface ModelChoice {
  /** Empty for the default entry. */
  key: string;
  /** The whole name, as a rule the model's with that of its connection in brackets. */
  label: string;
  provider?: string | undefined;
  modelId?: string | undefined;
  /** The connection or provider under whose heading the choice stands. */
  providerLabel?: string | undefined;
  modelLabel?: string | undefined;
  /** False when the model can't read images. */
  images?: boolean | undefined;
  title?: string | undefined;
  detail?: string | undefined;
}

export interface ModelChoiceSection {
  key: string;
  heading?: string | undefined;
  data: (ModelChoice & { title: string })[];
}

export const modelOptionKey = (provider: string, modelId: string): string =>
  `${canonicalPiProviderId(provider)}::${modelId}`;

export function parseModelOptionKey(key: string): { provider: string; modelId: string } | null {
  const at = key.indexOf("::");
  if (at <= 0) return null;
  return { provider: canonicalPiProviderId(key.slice(0, at)), modelId: key.slice(at + 2) };
}

function choiceOf(provider: string, modelId: string, modelLabel: string, providerLabel: string) {
  const label = withConnectionName(modelLabel, providerLabel);
  const key = modelOptionKey(provider, modelId);
  return { key, provider, modelId, label, providerLabel, modelLabel };
}

const catalogChoices = (entries: readonly ModelCatalogEntry[]): ModelChoice[] =>
  entries.map((entry) => {
    const modelId = resolveSelectableModelId(entries, entry.provider, entry.id);
    const choice = choiceOf(entry.provider, modelId, entry.label, providerNameOf(entry));
    return { ...choice, images: entry.images };
  });

function connectionChoices(
  { provider, label, modelId = "", enabledModelIds = [] }: ModelCredential,
  catalog: readonly ModelCatalogEntry[],
): ModelChoice[] {
  const entries = selectableModels(catalog, provider);
  const enabled = enabledModelIds.map((id) => id.trim()).filter((id) => id !== "");
  if (enabled.length > 0) {
    return enabled.map((id) => ({
      ...choiceOf(provider, id, id, label),
      images: entries.find((entry) => entry.id === id)?.images,
    }));
  }
  const listed = catalogChoices(entries);
  const saved = resolveSelectableModelId(entries, provider, modelId);
  const isListed = saved === "" || listed.some((choice) => choice.modelId === saved);
  return isListed ? listed : [choiceOf(provider, saved, saved, label)];
}

/** The models of the person's connections, then the deployment's own; each of them once. */
export function connectedModelChoices(
  credentials: readonly ModelCredential[],
  catalog: readonly ModelCatalogEntry[],
): ModelChoice[] {
  const all = [
    ...credentials.flatMap((credential) => connectionChoices(credential, catalog)),
    ...catalogChoices(catalog.filter((entry) => entry.managed && !entry.placeholder)),
  ];
  const byKey = new Map<string, ModelChoice>();
  for (const choice of all) if (!byKey.has(choice.key)) byKey.set(choice.key, choice);
  return [...byKey.values()];
}

/** The default comes first. A saved model that no connection offers any more stays visible. */
export function chatModelChoices(
  choices: readonly ModelChoice[],
  savedKey: string | null | undefined,
  defaultLabel: string,
  defaultImages?: boolean,
): [ModelChoice, ...ModelChoice[]] {
  const first = { key: "", label: defaultLabel, images: defaultImages };
  if (!savedKey || choices.some(({ key }) => key === savedKey)) return [first, ...choices];
  const saved = parseModelOptionKey(savedKey);
  return [first, { key: savedKey, ...saved, label: saved?.modelId ?? savedKey }, ...choices];
}

export function filterModelChoices(
  choices: readonly ModelChoice[],
  search: string,
): readonly ModelChoice[] {
  if (search.trim() === "") return choices;
  return choices.filter(({ label, modelId, provider, providerLabel }) =>
    matchesSearchQuery(search, label, modelId, provider, provider && providerLabel),
  );
}

/** A provider that passes on the models of others labels them "Vendor: Model". */
const vendorAndName = /^([^:]+): (.+)$/;

/** The choices without a heading come first, the other sections in the order of their choices. */
export function groupModelChoices(
  choices: readonly ModelChoice[],
  search: string,
): ModelChoiceSection[] {
  const sections = new Map<string, ModelChoiceSection>([
    ["ungrouped", { key: "ungrouped", data: [] }],
  ]);
  for (const choice of filterModelChoices(choices, search)) {
    const { providerLabel, modelLabel } = choice;
    const [, vendor, name] = vendorAndName.exec(modelLabel ?? "") ?? [];
    const heading =
      providerLabel && vendor ? withConnectionName(vendor, providerLabel) : providerLabel;
    const key = heading ? `provider:${heading}` : "ungrouped";
    const section = sections.get(key) ?? { key, heading, data: [] };
    section.data.push({ ...choice, title: choice.title ?? name ?? modelLabel ?? choice.label });
    sections.set(key, section);
  }
  return [...sections.values()].filter(({ data }) => data.length > 0);
}
