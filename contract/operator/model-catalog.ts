import { z } from "zod";
import { consoleText, ExpectedVersion, OptionalApiKey } from "./input-fields.ts";
import { PlatformModelEntrySchema } from "./platform-models.ts";

/** How a request finds its model: by category, and there by what a router makes of it. */

export const PlatformModelRouterProviderSchema = z.enum(["typesafe", "openrouter"]);
export type PlatformModelRouterProvider = z.infer<typeof PlatformModelRouterProviderSchema>;

/** Each with the model that it routes with unless the operator names another. */
export const PLATFORM_MODEL_ROUTER_PROVIDERS = [
  { value: "typesafe", label: "TypeSafe", model: "jev-latest" },
  { value: "openrouter", label: "OpenRouter", model: "typesafe/jev-1.14" },
] as const satisfies { value: PlatformModelRouterProvider; label: string; model: string }[];

export const PlatformModelRoutingSchema = z.object({
  allocationEnabled: z.boolean(),
  provider: PlatformModelRouterProviderSchema.nullable(),
  model: z.string().nullable(),
  hasKey: z.boolean(),
});
export type PlatformModelRouting = z.infer<typeof PlatformModelRoutingSchema>;

export const PlatformModelRoutingInputSchema = z.strictObject({
  expectedCatalogVersion: ExpectedVersion,
  allocationEnabled: z.boolean(),
  provider: PlatformModelRouterProviderSchema,
  model: z.string().trim().min(1).max(100),
  apiKey: OptionalApiKey,
});
export type PlatformModelRoutingInput = z.infer<typeof PlatformModelRoutingInputSchema>;

export const PlatformModelDefaultInputSchema = z.strictObject({
  /** Of the entry that becomes the default. */
  id: z.string().min(1),
  expectedCatalogVersion: ExpectedVersion,
});
export type PlatformModelDefaultInput = z.infer<typeof PlatformModelDefaultInputSchema>;

export const PlatformModelFastResponseInputSchema = z.strictObject({
  categoryId: z.string().min(1).nullable(),
  expectedCatalogVersion: ExpectedVersion,
});
export type PlatformModelFastResponseInput = z.infer<typeof PlatformModelFastResponseInputSchema>;

/** How the model of a request was chosen. */
export const MODEL_ROUTING_OUTCOMES = [
  "default",
  "recovered-default",
  "legacy",
  "routed",
  "low-confidence",
  "router-failed",
  "single-candidate",
  "inherited",
  "fast-response",
] as const;

export const PLATFORM_MODEL_STRENGTH_MAX = 5;

export const PlatformModelCategoryMemberSchema = z.object({
  entryId: z.string().min(1),
  priority: z.int("优先级必须是正整数").min(1, "优先级必须是正整数"),
  strength: z.int().min(1).max(PLATFORM_MODEL_STRENGTH_MAX).nullable(),
  description: consoleText(200),
});
export type PlatformModelCategoryMember = z.infer<typeof PlatformModelCategoryMemberSchema>;

const CategoryName = consoleText(20).refine((name) => name !== "", "请填写类型名称");

export const PlatformModelCategorySchema = z.object({
  id: z.string().min(1),
  name: CategoryName,
  description: consoleText(200),
  /** Whether the strength of its members counts. */
  strengthRouting: z.boolean(),
  isDefault: z.boolean(),
  sortOrder: z.int(),
  members: z.array(PlatformModelCategoryMemberSchema),
});
export type PlatformModelCategory = z.infer<typeof PlatformModelCategorySchema>;

export const PlatformModelCategoryInputSchema = z.strictObject({
  /** Without one a new category is made. */
  id: z.string().min(1).optional(),
  expectedCatalogVersion: ExpectedVersion,
  name: CategoryName,
  description: consoleText(200),
  strengthRouting: z.boolean(),
  members: z.array(PlatformModelCategoryMemberSchema).max(50),
});
export type PlatformModelCategoryInput = z.infer<typeof PlatformModelCategoryInputSchema>;

export const PlatformModelCategoryRefSchema = z.strictObject({
  id: z.string().min(1),
  expectedCatalogVersion: ExpectedVersion,
});
export type PlatformModelCategoryRef = z.infer<typeof PlatformModelCategoryRefSchema>;

export const PlatformModelCatalogSchema = z.object({
  version: z.int().min(0),
  configured: z.boolean(),
  defaultEntryId: z.string().nullable(),
  entries: z.array(PlatformModelEntrySchema),
  categories: z.array(PlatformModelCategorySchema).optional(),
  routing: PlatformModelRoutingSchema.optional(),
  fastResponse: z.object({ categoryId: z.string().nullable() }).optional(),
});
export type PlatformModelCatalog = z.infer<typeof PlatformModelCatalogSchema>;
