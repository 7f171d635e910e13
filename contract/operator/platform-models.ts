import { z } from "zod";
import { ThinkingLevelSchema } from "../bots/bot.ts";
import { OPENAI_COMPATIBLE_PROVIDER_ID } from "../models/connections.ts";
import { consoleText, ExpectedVersion, OptionalApiKey } from "./input-fields.ts";
import { PlatformModelPricesSchema, platformModelEffectiveCost } from "./model-prices.ts";

export const ModelConnectionProtocolSchema = z.enum([
  "openai-completions",
  "openai-responses",
  "anthropic-messages",
]);
export type ModelConnectionProtocol = z.infer<typeof ModelConnectionProtocolSchema>;

export const MODEL_CONNECTION_PROTOCOLS = [
  { value: "openai-responses", label: "/v1/responses" },
  { value: "anthropic-messages", label: "/v1/messages" },
  { value: "openai-completions", label: "/v1/chat/completions" },
] as const satisfies { value: ModelConnectionProtocol; label: string }[];

/** A model as the operator sets it up for all users, with its price. */
export const PlatformModelSchema = z
  .strictObject({
    provider: z.string().trim().min(1).max(100),
    protocol: ModelConnectionProtocolSchema.optional(),
    modelId: z.string().trim().min(1).max(256),
    baseUrl: z.url().optional(),
    enabled: z.boolean(),
    contextWindow: z.int().min(1024).max(2_000_000),
    maxTokens: z.int().min(128).max(128_000),
    acceptsImages: z.boolean(),
    reasoning: z.boolean(),
    cost: PlatformModelPricesSchema,
  })
  .refine(
    ({ maxTokens, contextWindow }) => maxTokens < contextWindow,
    "Output limit must fit the context window",
  );
export type PlatformModel = z.infer<typeof PlatformModelSchema>;

/** Nobody may use a model for nothing by mistake; older records may hold such a one. */
export const PlatformModelWriteSchema = PlatformModelSchema.refine(({ enabled, cost }) => {
  const { input, output } = platformModelEffectiveCost(cost);
  return !enabled || input > 0 || output > 0;
}, "启用模型的输入或输出价格必须大于 0");
export type PlatformModelWrite = z.infer<typeof PlatformModelWriteSchema>;

export const PlatformModelInputSchema = z.object({
  configuration: PlatformModelWriteSchema,
  apiKey: OptionalApiKey,
  expectedVersion: ExpectedVersion,
});
export type PlatformModelInput = z.infer<typeof PlatformModelInputSchema>;

export const PlatformModelViewSchema = z.object({
  version: z.int().min(0),
  configured: z.boolean(),
  configuration: PlatformModelSchema.nullable(),
});
export type PlatformModelView = z.infer<typeof PlatformModelViewSchema>;

const isFilled = (text: string) => text !== "";

const EntryName = consoleText(100).refine(isFilled, "请填写显示名称");
const EntryCategory = consoleText(20).refine(isFilled, "请填写分类");
const Responsibilities = consoleText(200);

export const PLATFORM_MODEL_CATEGORIES = ["日常", "工作", "编码"] as const;

export const PlatformModelEntrySchema = z.object({
  id: z.string().min(1),
  version: z.int().min(1),
  name: EntryName,
  category: EntryCategory,
  /** What the entry is for. */
  responsibilities: Responsibilities,
  responsibilitiesNeedsReview: z.boolean(),
  isDefault: z.boolean(),
  hasKey: z.boolean(),
  configuration: PlatformModelSchema,
  thinkingLevel: ThinkingLevelSchema.nullish(),
});
export type PlatformModelEntry = z.infer<typeof PlatformModelEntrySchema>;

const CompatibleConfiguration = PlatformModelWriteSchema.refine(
  ({ provider, protocol, baseUrl }) =>
    provider === OPENAI_COMPATIBLE_PROVIDER_ID && protocol !== undefined && baseUrl !== undefined,
  "请选择兼容连接协议和接口地址",
);

export const PlatformModelEntryInputSchema = z
  .strictObject({
    /** Without one a new entry is made. */
    id: z.union([z.literal("default"), z.string().regex(/^[cC][^\s-]{8,}$/)]).optional(),
    expectedVersion: ExpectedVersion,
    expectedCatalogVersion: ExpectedVersion,
    name: EntryName,
    category: EntryCategory.optional(),
    responsibilities: Responsibilities.optional(),
    configuration: CompatibleConfiguration,
    apiKey: OptionalApiKey,
    thinkingLevel: ThinkingLevelSchema.nullish(),
  })
  .refine(
    ({ configuration, thinkingLevel }) => configuration.reasoning || thinkingLevel == null,
    "不支持思考的连接不能设置思考等级",
  );
export type PlatformModelEntryInput = z.infer<typeof PlatformModelEntryInputSchema>;

/** While any entry is enabled, one of the enabled ones is the default. */
function hasSoundDefault(entries: PlatformModelEntry[]): boolean {
  const defaults = entries.filter(({ isDefault }) => isDefault);
  const anyEnabled = entries.some(({ configuration }) => configuration.enabled);
  if (!anyEnabled) return defaults.length <= 1;
  return defaults.length === 1 && defaults[0]?.configuration.enabled === true;
}

/** All entries, as the server keeps them. */
export const PlatformModelEntriesSchema = z
  .array(PlatformModelEntrySchema)
  .refine(hasSoundDefault, "必须保留一个启用的默认模型")
  .superRefine((entries, context) => {
    const enabled = entries.filter(({ configuration }) => configuration.enabled);
    const modelIds = new Set(enabled.map(({ configuration }) => configuration.modelId));
    for (let repeats = enabled.length - modelIds.size; repeats > 0; repeats -= 1) {
      context.addIssue({ code: "custom", message: "启用模型的模型 ID 不能重复" });
    }
  });
export type PlatformModelEntries = z.infer<typeof PlatformModelEntriesSchema>;
