import type { ModelCatalogEntry } from "#contract/models/catalog.ts";
import {
  isOllamaCloudBaseUrl,
  OLLAMA_CLOUD_BASE_URL,
} from "#contract/models/compatible-servers.ts";
import {
  type ModelCredential,
  OPENAI_COMPATIBLE_PROVIDER_ID,
} from "#contract/models/connections.ts";
import {
  isSameProvider,
  popularModelProvidersFirst,
  providerNameOf,
} from "#shared/models/catalog.ts";
import type { ModelChoice } from "#shared/models/choices.ts";
import { isCompatibleProvider } from "#shared/models/connection-form.ts";

/** A provider that can be connected. */
export interface ProviderEntry {
  id: string;
  name: string;
  /** For a compatible server at a known address. */
  baseUrl?: string;
}

const ollamaCloud: ProviderEntry = {
  id: OPENAI_COMPATIBLE_PROVIDER_ID,
  name: "Ollama Cloud",
  baseUrl: OLLAMA_CLOUD_BASE_URL,
};

export function allProviders(catalog: readonly ModelCatalogEntry[]): ProviderEntry[] {
  const byId = new Map<string, ProviderEntry>();
  for (const entry of catalog) {
    const id = entry.provider;
    if (!byId.has(id)) byId.set(id, { id, name: providerNameOf(entry) });
  }
  const providers = popularModelProvidersFirst([...byId.values()], ({ id }) => id);
  return byId.has(OPENAI_COMPATIBLE_PROVIDER_ID) ? [...providers, ollamaCloud] : providers;
}

export const unconnectedProviders = (
  providers: readonly ProviderEntry[],
  credentials: readonly ModelCredential[],
): ProviderEntry[] =>
  providers.filter(
    (entry) =>
      !credentials.some(({ provider, baseUrl }) =>
        entry.baseUrl
          ? isCompatibleProvider(provider) && isOllamaCloudBaseUrl(baseUrl)
          : isSameProvider(provider, entry.id),
      ),
  );

const connectKey = ({ id, baseUrl = "" }: ProviderEntry) => `connect:${id}:${baseUrl}`;

export const connectChoice = (entry: ProviderEntry): ModelChoice => ({
  key: connectKey(entry),
  label: entry.name,
  modelLabel: entry.name,
});

export const providerOfChoice = (providers: readonly ProviderEntry[], { key }: ModelChoice) =>
  providers.find((entry) => connectKey(entry) === key);
