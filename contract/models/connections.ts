/*
 * Describes a model connection in two directions: as the server reports it and as a user submits
 * it. Both shapes extend the same context limits. A submitted connection is first checked field by
 * field, then by rules that span several fields; those are gathered as pairs of field and message
 * and reported together. The Cloudflare, header and limit rules come from the neighbouring
 * modules.
 */
import { z } from "zod";
import { ThinkingLevelSchema } from "../bots/bot.ts";
import { Id, SettingsScopeSchema } from "../primitives.ts";
import {
  cloudflareGatewayRoutingId,
  cloudflareModelConfigMessage,
  isCloudflareAiGatewayProvider,
  isCloudflareModelProvider,
} from "./cloudflare.ts";
import { ModelHeadersSchema } from "./headers.ts";
import {
  MAX_MODEL_CONTEXT_WINDOW,
  MAX_MODEL_IMAGES_PER_PROMPT,
  MAX_MODEL_MAX_TOKENS,
  modelOutputLeavesInputRoom,
} from "./limits.ts";

/**
 * Holds for submitted lists; the schema for reported connections sets no maximum.
 */
export const MAX_ENABLED_MODEL_IDS = 500;
export const MAX_MODEL_CONNECTION_LABEL = 80;

/** A server that the user names by its address, for models and for voice alike. */
export const OPENAI_COMPATIBLE_PROVIDER_ID = "openai-compatible";

const Cost = z.number().min(0);

/** How a provider keeps prompts for reuse, with its prices for a million tokens. */
export const CacheCapabilitiesSchema = z.object({
  retentionMs: z.int().min(1).max(2_147_483_647).optional(),
  minimumTokens: z.int().min(0).max(2_147_483_647).optional(),
  scope: z.enum(["account", "connection"]),
  retentionMode: z.enum(["none", "short", "long"]).optional(),
  inputCostPerMillion: Cost.optional(),
  readCostPerMillion: Cost.optional(),
  writeCostPerMillion: Cost.optional(),
});
export type CacheCapabilities = z.infer<typeof CacheCapabilitiesSchema>;

export const ModelContextLimitsSchema = z.object({
  cacheCapabilities: CacheCapabilitiesSchema.optional(),
  contextWindow: z.int().min(1).max(MAX_MODEL_CONTEXT_WINDOW).optional(),
});
export type ModelContextLimits = z.infer<typeof ModelContextLimitsSchema>;

/**
 * In a submitted connection this may also be null, which the key rule treats differently from a
 * missing value.
 */
const MaxTokens = z.int().min(1).max(MAX_MODEL_MAX_TOKENS);
const MaxImages = z.int().min(1).max(MAX_MODEL_IMAGES_PER_PROMPT);

/** A connection as the server tells of it: without its key and without the values of headers. */
export const ModelCredentialSchema = ModelContextLimitsSchema.extend({
  id: Id,
  provider: z.string(),
  label: z.string(),
  hasKey: z.boolean(),
  isDefault: z.boolean(),
  /** Among the provider's connections, the lowest first. */
  preferenceRank: z.int().min(0).optional(),
  headerNames: z.array(z.string()).optional(),
  baseUrl: z.string().optional(),
  accountId: z.string().optional(),
  gatewayId: z.string().optional(),
  modelId: z.string().optional(),
  reasoning: z.boolean().optional(),
  thinkingLevel: ThinkingLevelSchema.nullish(),
  maxTokens: MaxTokens.optional(),
  supportsImages: z.boolean().optional(),
  maxImagesPerPrompt: MaxImages.optional(),
  thinkingLevels: z.array(ThinkingLevelSchema).optional(),
  enabledModelIds: z.array(z.string()).optional(),
  authKind: z.enum(["api_key", "oauth", "openai_compatible"]).optional(),
});
export type ModelCredential = z.infer<typeof ModelCredentialSchema>;

/** The connection to change; without one a new connection is made. */
export const ModelConnectionTargetSchema = Id.nullish();
export type ModelConnectionTarget = z.infer<typeof ModelConnectionTargetSchema>;

/**
 * Trimming comes before the length checks, so a label of spaces is refused and the 80 characters
 * are counted without the spaces around them.
 */
export const ModelConnectionLabelSchema = z.string().trim().min(1).max(MAX_MODEL_CONNECTION_LABEL);
export type ModelConnectionLabel = z.infer<typeof ModelConnectionLabelSchema>;

/**
 * Most fields are optional here because what is required depends on the provider.
 * ModelConnectInputSchema adds those rules, so parse with that one.
 */
const ConnectInput = ModelContextLimitsSchema.extend({
  provider: z.string(),
  apiKey: z.string().optional(),
  accountId: z.string().optional(),
  gatewayId: z.string().optional(),
  headers: ModelHeadersSchema.optional(),
  baseUrl: z.string().optional(),
  label: z.string().optional(),
  credentialId: ModelConnectionTargetSchema,
  modelId: z.string().optional(),
  reasoning: z.boolean().optional(),
  thinkingLevel: ThinkingLevelSchema.nullish(),
  makeDefault: z.boolean().optional(),
  /** Where `makeDefault` holds. */
  scope: SettingsScopeSchema.optional(),
  maxTokens: MaxTokens.nullish(),
  supportsImages: z.boolean().optional(),
  maxImagesPerPrompt: MaxImages.nullish(),
  enabledModelIds: z.array(z.string().trim().min(1).max(512)).max(MAX_ENABLED_MODEL_IDS).optional(),
});
type ConnectInput = z.infer<typeof ConnectInput>;
/**
 * Tying the field to the keys of the input lets the compiler catch a misspelt name.
 */
type ConnectProblem = [field: keyof ConnectInput, message: string];

const isBlank = (text?: string) => !text?.trim();

function cloudflareProblems(input: ConnectInput): ConnectProblem[] {
  if (!isCloudflareModelProvider(input.provider)) return [];
  // A gateway id sent for Workers AI isn't checked, since that provider is found without it.
  const ids: ("accountId" | "gatewayId")[] = isCloudflareAiGatewayProvider(input.provider)
    ? ["accountId", "gatewayId"]
    : ["accountId"];
  // An absent id raises no problem, but an empty one does: without `accountId` the input passes,
  // with "" it fails. This lets a change leave out ids that it doesn't touch.
  return ids
    .filter((id) => input[id] != null && !cloudflareGatewayRoutingId(input[id]))
    .map((id) => [id, cloudflareModelConfigMessage(input.provider)]);
}

/**
 * Only presence is checked here. The form of the address is the matter of
 * normalizeOpenAiCompatibleBaseUrl, which this schema doesn't call.
 */
function compatibleServerProblems({ baseUrl, modelId }: ConnectInput): ConnectProblem[] {
  const problems: ConnectProblem[] = [];
  if (isBlank(baseUrl)) {
    problems.push(["baseUrl", "Base URL is required for OpenAI-compatible models"]);
  }
  if (isBlank(modelId)) {
    problems.push(["modelId", "Model id is required for OpenAI-compatible models"]);
  }
  return problems;
}

/** Settings of an existing connection are saved without its key; they bring `maxTokens`. */
function keyProblems({ apiKey, maxTokens }: ConnectInput): ConnectProblem[] {
  // Null counts as brought along; only undefined doesn't. A key that is typed but too short isn't
  // excused by `maxTokens`.
  const keptKey = isBlank(apiKey) && maxTokens !== undefined;
  const isKey = (apiKey?.trim() ?? "").length >= 8;
  return keptKey || isKey ? [] : [["apiKey", "API key must contain at least 8 characters"]];
}

/**
 * A compatible server is excused from the key rule, as it may need no key. The rules trim only to
 * judge: `apiKey`, `baseUrl`, `modelId` and the Cloudflare ids come out of the parse with their
 * spaces, so whoever uses them must trim them.
 */
export const ModelConnectInputSchema = ConnectInput.superRefine((input, context) => {
  const problems: ConnectProblem[] = [
    ...cloudflareProblems(input),
    ...(input.provider === OPENAI_COMPATIBLE_PROVIDER_ID
      ? compatibleServerProblems(input)
      : keyProblems(input)),
  ];
  // With a window of 4096, an output limit of 4096 is refused and 4095 passes; if either is
  // missing, nothing is compared. The problem goes to the front, ahead of those of the provider.
  if (!modelOutputLeavesInputRoom(input.maxTokens, input.contextWindow)) {
    problems.unshift(["maxTokens", "Maximum output tokens must leave room for input"]);
  }
  for (const [field, message] of problems) {
    // The path lets a form show the message at the field concerned.
    context.addIssue({ code: "custom", path: [field], message });
  }
});
export type ModelConnectInput = z.infer<typeof ModelConnectInputSchema>;
