import type { Me } from "#contract/account/me.ts";
import type { ThinkingLevel } from "#contract/bots/bot.ts";
import type { ModelCatalogEntry } from "#contract/models/catalog.ts";
import {
  normalizeOpenAiCompatibleBaseUrl,
  openAiCompatibleConnectReady,
  savedCompatibleEndpointMatches,
} from "#contract/models/compatible-servers.ts";
import {
  type ModelCredential,
  OPENAI_COMPATIBLE_PROVIDER_ID,
} from "#contract/models/connections.ts";
import { type ModelHeaderRows, ModelHeaderRowsSchema } from "#contract/models/headers.ts";
import { DEFAULT_MODEL_CONTEXT_WINDOW, DEFAULT_MODEL_MAX_TOKENS } from "#contract/models/limits.ts";
import { pickCatalogModelId } from "./catalog.ts";
import { clampCatalogThinkingLevel, COMPATIBLE_THINKING_LEVELS } from "./thinking-levels.ts";

/** What the person edits of a connection, each value as its field holds it. */
export interface ModelConnectionForm {
  apiKey: string;
  modelId: string;
  /** The further models of a compatible server. */
  enabledModelIds: readonly string[];
  baseUrl: string;
  /** Null while untouched: the server then keeps the saved headers. */
  headerRows: ModelHeaderRows | null;
  reasoning: boolean;
  thinkingLevel: ThinkingLevel | null;
  maxTokens: string;
  contextWindow: string;
  maxImagesPerPrompt: string;
  supportsImages: boolean;
  accountId: string;
  gatewayId: string;
}

export const isCompatibleProvider = (provider: string): boolean =>
  provider === OPENAI_COMPATIBLE_PROVIDER_ID;

/** The levels of a compatible server's model, by whether it is said to think. */
export const compatibleThinkingLevels = (reasoning: boolean | undefined) =>
  reasoning ? COMPATIBLE_THINKING_LEVELS : [];

/** A connection's level belongs to its saved model alone. */
export const savedThinkingLevel = (credential: ModelCredential | undefined, modelId: string) =>
  (credential?.modelId === modelId ? credential.thinkingLevel : null) ?? null;

interface FormSource {
  catalog: readonly ModelCatalogEntry[];
  provider: string;
  /** The connection that is edited; none for a new one. */
  credential?: ModelCredential | undefined;
}

/** The model that the form starts on. */
export function connectionFormModelId({
  catalog,
  provider,
  credential,
  defaults,
  current,
}: FormSource & {
  defaults?: Pick<Me, "defaultProvider" | "defaultModel"> | undefined;
  current?: string | undefined;
}): string {
  if (isCompatibleProvider(provider)) return credential?.modelId ?? "";
  const kept = catalog.find((entry) => entry.provider === provider && entry.id === current);
  if (kept) return kept.id;
  const accountDefault = defaults?.defaultProvider === provider ? defaults.defaultModel : null;
  return pickCatalogModelId(catalog, provider, credential?.modelId ?? accountDefault);
}

/** The first values of the fields that a connection stores. */
export function connectionFormFields({
  catalog,
  provider,
  modelId,
  credential,
  presetBaseUrl,
}: FormSource & { modelId: string; presetBaseUrl?: string | undefined }): Omit<
  ModelConnectionForm,
  "apiKey" | "modelId" | "headerRows"
> {
  const isCompatible = isCompatibleProvider(provider);
  const levels = isCompatible
    ? compatibleThinkingLevels(credential?.reasoning)
    : catalog.find((entry) => entry.provider === provider && entry.id === modelId)?.thinkingLevels;
  return {
    enabledModelIds: credential?.enabledModelIds ?? [],
    baseUrl: isCompatible ? (credential?.baseUrl ?? presetBaseUrl ?? "") : "",
    reasoning: credential?.reasoning ?? false,
    thinkingLevel: clampCatalogThinkingLevel(savedThinkingLevel(credential, modelId), levels),
    maxTokens: connectionMaxTokensField(provider, credential?.maxTokens),
    contextWindow: String(credential?.contextWindow ?? DEFAULT_MODEL_CONTEXT_WINDOW),
    supportsImages: credential?.supportsImages ?? false,
    maxImagesPerPrompt: String(credential?.maxImagesPerPrompt ?? ""),
    accountId: credential?.accountId ?? "",
    gatewayId: credential?.gatewayId ?? "",
  };
}

/** A compatible server must have a limit. For the other providers, empty means none. */
export const connectionMaxTokensField = (provider: string, saved: number | undefined): string =>
  String(saved ?? (isCompatibleProvider(provider) ? DEFAULT_MODEL_MAX_TOKENS : ""));

export function compatibleConnectionReady({
  apiKey,
  baseUrl,
  modelId,
  headerRows,
  credential,
}: Pick<ModelConnectionForm, "apiKey" | "baseUrl" | "modelId" | "headerRows"> & {
  credential?: ModelCredential | undefined;
}): boolean {
  if (headerRows && !ModelHeaderRowsSchema.safeParse(headerRows).success) return false;
  const hasStoredKey =
    credential?.hasKey === true && savedCompatibleEndpointMatches(baseUrl, credential.baseUrl);
  return openAiCompatibleConnectReady({
    baseUrl,
    modelId,
    apiKey: hasStoredKey ? "stored" : apiKey,
  });
}

function endpointOf(address: string): string {
  try {
    return normalizeOpenAiCompatibleBaseUrl(address);
  } catch {
    return address.trim();
  }
}

/** The connection's enabled models, as long as the typed address is its own. */
export function savedCompatibleModelIds(
  credential: ModelCredential | undefined,
  baseUrl: string,
): string[] {
  const isOwn = endpointOf(credential?.baseUrl ?? "") === endpointOf(baseUrl);
  return isOwn ? [...(credential?.enabledModelIds ?? [])] : [];
}

export const compatibleModelRows = (
  saved: readonly string[],
  enabled: readonly string[],
  found: readonly string[],
): string[] => [...new Set([...saved, ...enabled, ...found])];

export const toggleEnabledModelId = (ids: readonly string[], id: string, on: boolean): string[] =>
  on ? [...new Set([...ids, id])] : ids.filter((each) => each !== id);

export const canUseCompatibleModelAsDefault = (
  enabled: readonly string[] | undefined,
  id: string,
): boolean => enabled?.includes(id) ?? true;
