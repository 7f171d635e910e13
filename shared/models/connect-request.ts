/*
 * Turns the connection form into the input for connecting a model, or into the reason why it can't
 * be sent yet. The shared part is built first, then compatible servers and catalogue providers
 * each add their own fields and checks. Both paths look for missing essentials before they parse
 * limits, and stop at the first problem. Whether a property is absent, null or filled carries
 * meaning throughout, which is why so many are spread in conditionally.
 */
import type { ModelCatalogEntry } from "#contract/models/catalog.ts";
import { isCloudflareModelProvider } from "#contract/models/cloudflare.ts";
import type { ModelConnectInput, ModelCredential } from "#contract/models/connections.ts";
import { modelHeadersInput } from "#contract/models/headers.ts";
import {
  parseModelContextWindow,
  parseModelMaxImagesPerPrompt,
  parseModelMaxTokens,
} from "#contract/models/limits.ts";
import { providerNameOf } from "./catalog.ts";
import {
  compatibleThinkingLevels,
  isCompatibleProvider,
  type ModelConnectionForm,
  savedThinkingLevel,
} from "./connection-form.ts";
import { clampCatalogThinkingLevel } from "./thinking-levels.ts";

/**
 * Counted after trimming, and applied to catalogue providers only; a compatible server's key isn't
 * measured here.
 */
export const MIN_API_KEY_LENGTH = 8;

export type ModelLimitField = "maxTokens" | "maxImagesPerPrompt" | "contextWindow";

/**
 * "incomplete" means that something required is missing or the key is too short, "invalid" that a
 * limit can't be parsed. Only the first such field is named.
 */
export type ModelConnectPlan =
  | { status: "incomplete" }
  | { status: "invalid"; field: ModelLimitField }
  | { status: "ready"; savingLimitOnly: boolean; activeModelId: string; input: ModelConnectInput };

export interface ModelConnectSource {
  form: ModelConnectionForm;
  selected: Pick<ModelCatalogEntry, "provider" | "id" | "providerName" | "thinkingLevels">;
  /**
   * Used for comparison on the catalogue path; the id that is sent comes from the next field.
   */
  credential?: ModelCredential | undefined;
  /** Null makes a new connection. */
  credentialId: string | null;
  /** Leaves a typed key out. */
  settingsOnly?: boolean;
  makeDefault: Pick<ModelConnectInput, "makeDefault" | "scope">;
}

/**
 * The input of "models/connect", or why there is none. The server keeps what is absent from the
 * input and clears what is null.
 */
export function modelConnectRequest(source: ModelConnectSource): ModelConnectPlan {
  const { form, selected, credentialId, settingsOnly, makeDefault } = source;
  const apiKey = settingsOnly ? "" : form.apiKey.trim();
  // A blank key is left out altogether, because an empty string would not mean "keep the stored
  // one".
  const common = {
    provider: selected.provider,
    label: providerNameOf(selected),
    credentialId,
    ...makeDefault,
    ...(apiKey !== "" && { apiKey }),
  };
  return isCompatibleProvider(selected.provider)
    ? compatiblePlan(form, common)
    : catalogPlan(source, common);
}

function compatiblePlan(form: ModelConnectionForm, common: ModelConnectInput): ModelConnectPlan {
  const { reasoning, supportsImages } = form;
  const baseUrl = form.baseUrl.trim();
  const modelId = form.modelId.trim();
  if (baseUrl === "" || modelId === "") return { status: "incomplete" };

  const maxTokens = parseModelMaxTokens(form.maxTokens);
  if (maxTokens === undefined) return { status: "invalid", field: "maxTokens" };
  // Null stands for a blank field and clears the limit, while undefined marks text that can't be
  // used. The two must stay apart for the check below.
  const maxImagesPerPrompt =
    form.maxImagesPerPrompt.trim() === ""
      ? null
      : parseModelMaxImagesPerPrompt(form.maxImagesPerPrompt);
  // With images off the limit isn't sent, so a bad value in its field must not block saving.
  if (supportsImages && maxImagesPerPrompt === undefined) {
    return { status: "invalid", field: "maxImagesPerPrompt" };
  }
  const contextWindow = parseModelContextWindow(form.contextWindow);
  if (contextWindow === undefined) return { status: "invalid", field: "contextWindow" };

  // Without reasoning the list is empty, so a level still held by the form is sent as null.
  const levels = compatibleThinkingLevels(reasoning);
  // Untouched header rows are null and add nothing. An empty array is truthy, so it does send
  // headers, as an empty object that clears them.
  const input = {
    ...common,
    baseUrl,
    ...(form.headerRows && { headers: modelHeadersInput(form.headerRows) }),
    modelId,
    enabledModelIds: form.enabledModelIds.filter((id) => id !== modelId),
    reasoning,
    thinkingLevel: clampCatalogThinkingLevel(form.thinkingLevel, levels),
    maxTokens,
    contextWindow,
    supportsImages,
    ...(supportsImages && { maxImagesPerPrompt }),
  };
  return { status: "ready", savingLimitOnly: false, activeModelId: modelId, input };
}

function catalogPlan(
  { form, selected, credential }: ModelConnectSource,
  common: ModelConnectInput,
): ModelConnectPlan {
  const { apiKey } = common;
  // True whenever no key is sent. The input can still carry a changed model, level or routing ids.
  const savingLimitOnly = apiKey === undefined;
  const isComplete = savingLimitOnly ? Boolean(credential) : apiKey.length >= MIN_API_KEY_LENGTH;
  if (!isComplete) return { status: "incomplete" };

  // Blank is allowed here and clears the limit, whereas the compatible path refuses it.
  const maxTokens = form.maxTokens.trim() === "" ? null : parseModelMaxTokens(form.maxTokens);
  if (maxTokens === undefined) return { status: "invalid", field: "maxTokens" };

  // The level is left out only if no key is sent and both model and level are as saved. With
  // "high" saved for "m", an unchanged form omits it, but choosing "low" or another model sends
  // it. An empty selected id equals a connection without a model.
  const keepsLevel =
    savingLimitOnly &&
    (credential?.modelId ?? null) === (selected.id || null) &&
    form.thinkingLevel === savedThinkingLevel(credential, selected.id);
  const thinkingLevel = clampCatalogThinkingLevel(form.thinkingLevel, selected.thinkingLevels);
  const routing = { accountId: form.accountId.trim(), gatewayId: form.gatewayId.trim() };
  const input = {
    ...common,
    ...(isCloudflareModelProvider(selected.provider) && routing),
    modelId: selected.id,
    ...(!keepsLevel && { thinkingLevel }),
    maxTokens,
  };
  return { status: "ready", savingLimitOnly, activeModelId: selected.id, input };
}
