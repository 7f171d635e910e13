/*
 * Merges what a person enters with a stored connection, or with a bare new one, and saves the
 * result. The provider and the connection are looked up first, then withInput runs the checks and
 * builds the new record, and only a record with an authKind is stored. After that the main role
 * may be pointed at it, and toCredential makes the form that the caller gets back.
 */
import { randomUUID } from "node:crypto";
import { normalizeOpenAiCompatibleBaseUrl } from "#contract/models/compatible-servers.ts";
import type { ModelConnectInput, ModelCredential } from "#contract/models/connections.ts";
import { assertHeaderSafeApiKey, MODEL_KEY_REJECTED_ERROR } from "#contract/models/provider-ids.ts";
import { pickCatalogModelId } from "#shared/models/catalog.ts";
import { isCompatibleProvider } from "#shared/models/connection-form.ts";
import { type Context, notFound, refuse } from "../context.ts";
import { exampleModels } from "./example-models.ts";
import type { Connection, ModelSettings } from "./model-settings.ts";

/** The contract's checks fail with a text for the user. */
function orRefuse<Result>(check: () => Result): Result {
  try {
    return check();
  } catch (error) {
    return refuse(error instanceof Error ? error.message : String(error));
  }
}

/**
 * Gives the normalized address, which withInput both stores and compares, so two spellings that
 * normalize alike count as one server.
 */
export const checkedBaseUrl = (text: string) =>
  orRefuse(() => normalizeOpenAiCompatibleBaseUrl(text));

/** Any key is right, unless it has the word "wrong" in it. One with "expired" fails only in a run. */
export function checkKey(key: string | undefined): void {
  orRefuse(() => assertHeaderSafeApiKey(key));
  if (key?.includes("wrong")) refuse(MODEL_KEY_REJECTED_ERROR);
}

/**
 * Works out isDefault afresh from the main model in the caller's space, so it has to run after a
 * change of role. The hasExpiredKey flag is left out of the answer.
 */
export function toCredential(
  models: ModelSettings,
  context: Context,
  { hasExpiredKey, ...connection }: Connection,
): ModelCredential {
  return { ...connection, isDefault: models.mainModel(context)?.credentialId === connection.id };
}

/** Absent keeps the stored value, null clears it. */
const changed = <Value>(wanted: Value | null | undefined, stored: Value | undefined) =>
  wanted === undefined ? stored : (wanted ?? undefined);

function withInput(stored: Connection, input: ModelConnectInput): Connection {
  const { provider, enabledModelIds } = input;
  // For any other provider the new and the stored address are both undefined, so the comparison
  // below holds and the old key stays.
  const baseUrl = isCompatibleProvider(provider) ? checkedBaseUrl(input.baseUrl ?? "") : undefined;
  // What was given for one server is never sent to another.
  const kept = baseUrl === stored.baseUrl ? stored : undefined;
  const apiKey = input.apiKey?.trim();
  checkKey(apiKey);
  const modelId =
    input.modelId ?? stored.modelId ?? pickCatalogModelId(exampleModels, provider, null);
  // The chosen model goes first and appears once: with "b" chosen, ["a", "b"] ends as ["b", "a"].
  // With no list at all it stays undefined.
  const enabled = enabledModelIds ?? kept?.enabledModelIds;
  return {
    ...stored,
    label: input.label ?? stored.label,
    baseUrl,
    hasKey: Boolean(apiKey) || kept?.hasKey === true,
    hasExpiredKey: apiKey ? apiKey.includes("expired") : kept?.hasExpiredKey,
    authKind: baseUrl ? "openai_compatible" : apiKey ? "api_key" : stored.authKind,
    headerNames: input.headers ? Object.keys(input.headers) : kept?.headerNames,
    modelId,
    enabledModelIds: enabled && [...new Set([modelId, ...enabled])],
    reasoning: changed(input.reasoning, stored.reasoning),
    thinkingLevel: changed(input.thinkingLevel, stored.thinkingLevel),
    maxTokens: changed(input.maxTokens, stored.maxTokens),
    contextWindow: changed(input.contextWindow, stored.contextWindow),
    supportsImages: changed(input.supportsImages, stored.supportsImages),
    maxImagesPerPrompt: changed(input.maxImagesPerPrompt, stored.maxImagesPerPrompt),
  };
}

/** Makes or changes a connection, with the key of the input or after a sign-in at the provider. */
export function connect(
  models: ModelSettings,
  context: Context,
  input: ModelConnectInput,
  hasSignedIn = false,
): ModelCredential {
  const { provider, credentialId, scope } = input;
  if (!exampleModels.some((model) => model.provider === provider)) notFound("This provider");
  const stored = credentialId
    ? models.findConnection(context, credentialId)
    : { id: randomUUID(), provider, label: provider, hasKey: false };
  if (stored.provider !== provider) notFound("This connection");

  const saved = withInput(stored, input);
  // Has to come before the next check: a new connection with neither a key nor a base URL has no
  // authKind until the sign-in gives it one.
  if (hasSignedIn) Object.assign(saved, { authKind: "oauth", hasKey: false, hasExpiredKey: false });
  if (!saved.authKind) refuse("API key must contain at least 8 characters");
  // A changed connection keeps its place in the list, which matters because mainModel can fall
  // back to the first one that has a model.
  models.saveConnections(context, (last) =>
    credentialId ? last.map((each) => (each.id === saved.id ? saved : each)) : [...last, saved],
  );

  const { id, modelId, thinkingLevel } = saved;
  if (input.makeDefault && modelId) {
    const primary = { provider, modelId, thinkingLevel, credentialId: id };
    models.setRole(context, "main", scope, { primary });
  }
  return toCredential(models, context, saved);
}
