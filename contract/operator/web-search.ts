/*
 * Checks the settings for the web search service: the stored configuration, the operator's change
 * to it and the view that is shown back. A change wraps a whole configuration, so the address
 * rules apply first to that part, and the rules for the key then look at both together. The view
 * reports only whether there is a key, not the key.
 */
import { z } from "zod";
import { absoluteUrl, isBareUrl } from "../addresses/urls.ts";
import { ExpectedVersion } from "./input-fields.ts";

/** The service through which bots search the web and fetch pages. */

export const WebProviderIdSchema = z.enum(["deepseek", "parallel", "keenable", "keyless-http"]);
export type WebProviderId = z.infer<typeof WebProviderIdSchema>;

const providersWithKey: WebProviderId[] = ["deepseek", "keenable"];

/**
 * Text that is no URL gives undefined, whose protocol can't equal "https:", so `isBareUrl` is
 * called only with a real URL.
 */
function isPlainHttpsUrl(text: string): boolean {
  const url = absoluteUrl(text);
  return url?.protocol === "https:" && isBareUrl(url);
}

export const PlatformWebConfigurationSchema = z
  .strictObject({
    provider: WebProviderIdSchema,
    enabled: z.boolean(),
    /** Empty for the provider's own. */
    baseUrl: z.string().trim().max(2048).default(""),
  })
  .refine(({ provider, baseUrl }) => provider === "deepseek" || baseUrl === "", {
    path: ["baseUrl"],
    error: "此服务使用内置接口地址",
  })
  .refine(
    ({ provider, baseUrl }) =>
      provider !== "deepseek" || baseUrl === "" || isPlainHttpsUrl(baseUrl),
    { path: ["baseUrl"], error: "请填写不含凭据或查询参数的 HTTPS 地址" },
  );
export type PlatformWebConfiguration = z.infer<typeof PlatformWebConfigurationSchema>;

/**
 * A key must come with "replace" and with nothing else: "keep" with a key fails, and so does
 * "replace" without one. Leaving out both passes as "keep". "parallel" takes no key, so for it
 * only "keep" and "clear" can pass.
 */
export const PlatformWebInputSchema = z
  .strictObject({
    configuration: PlatformWebConfigurationSchema,
    expectedVersion: ExpectedVersion,
    keyAction: z.enum(["keep", "replace", "clear"]).default("keep"),
    apiKey: z
      .string()
      .trim()
      .min(1)
      .max(8192)
      .regex(/^[^\r\n]+$/)
      .optional(),
  })
  .refine(({ keyAction, apiKey }) => (keyAction === "replace") === (apiKey !== undefined), {
    path: ["apiKey"],
    error: "替换密钥时必须填写新密钥，其他操作不能携带密钥",
  })
  .refine(
    ({ configuration, apiKey }) =>
      apiKey === undefined || providersWithKey.includes(configuration.provider),
    { path: ["apiKey"], error: "此服务不使用密钥" },
  );
export type PlatformWebInput = z.infer<typeof PlatformWebInputSchema>;

export const PlatformWebViewSchema = z.object({
  version: z.int().min(0),
  source: z.enum(["deployment", "managed"]),
  hasKey: z.boolean(),
  activeProvider: z.string().nullable(),
  configuration: PlatformWebConfigurationSchema,
});
export type PlatformWebView = z.infer<typeof PlatformWebViewSchema>;
