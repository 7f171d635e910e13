import type { Me } from "#contract/account/me.ts";
import type { ThinkingLevel } from "#contract/bots/bot.ts";
import type { ModelCatalogEntry } from "#contract/models/catalog.ts";
import type { ModelCredential } from "#contract/models/connections.ts";
import { isSameProvider, resolveSelectableModelId } from "#shared/models/catalog.ts";
import { modelOptionKey, parseModelOptionKey } from "#shared/models/choices.ts";
import { credentialForModel } from "#shared/models/credential-for-model.ts";

export interface ModelData {
  me: Pick<Me, "defaultProvider" | "defaultModel" | "commercialMode">;
  catalog: readonly ModelCatalogEntry[];
  credentials: readonly ModelCredential[];
}

/** The model of a key, by the id that the catalogue knows it by. Null for the space's default. */
export function selectedModel(key: string, models: ModelData | undefined) {
  const parsed = parseModelOptionKey(key);
  if (!parsed) return null;
  const { provider, modelId } = parsed;
  return { provider, modelId: resolveSelectableModelId(models?.catalog ?? [], provider, modelId) };
}

/** Two keys of one model are equal in this form. */
export function resolvedModelKey(key: string, models: ModelData | undefined): string {
  const model = selectedModel(key, models);
  return model ? modelOptionKey(model.provider, model.modelId) : "";
}

/** The levels to choose from, of the model that would answer. */
export function thinkingLevelsOf(key: string, models: ModelData | undefined): ThinkingLevel[] {
  if (!models) return [];
  const { me, catalog, credentials } = models;
  const { provider, modelId } = selectedModel(key, models) ?? {
    provider: me.defaultProvider,
    modelId: me.defaultModel,
  };
  if (!provider) return [];
  const isThatModel = (entry: ModelCatalogEntry) =>
    isSameProvider(entry.provider, provider) &&
    resolveSelectableModelId(catalog, provider, entry.id) === modelId;
  const levels =
    credentialForModel(credentials, provider, modelId)?.thinkingLevels ??
    catalog.find(isThatModel)?.thinkingLevels;
  return levels?.filter((level) => level !== "off") ?? [];
}
