import { expect, test } from "vitest";
import type { z } from "zod";
import { PlatformModelCategoryInputSchema } from "./model-catalog.ts";
import {
  PlatformModelEntriesSchema,
  PlatformModelEntryInputSchema,
  PlatformModelInputSchema,
} from "./platform-models.ts";
import { PlatformWebRequestFilterSchema } from "./web-requests.ts";
import { PlatformWebConfigurationSchema, PlatformWebInputSchema } from "./web-search.ts";

function issues(schema: z.ZodType, input: unknown): string[] {
  const { error } = schema.safeParse(input);
  return error?.issues.map(({ path, message }) => `${path.join(".")}: ${message}`) ?? [];
}

const free = { input: 0, output: 0, cacheRead: 1, cacheWrite: 1 };
const configuration = {
  provider: "openai-compatible",
  protocol: "openai-responses",
  baseUrl: "https://models.example/v1",
  modelId: "m",
  enabled: true,
  contextWindow: 2048,
  maxTokens: 1024,
  acceptsImages: false,
  reasoning: false,
  cost: { ...free, input: 1 },
};

test.each([
  [{}, []],
  [{ cost: free }, ["configuration: 启用模型的输入或输出价格必须大于 0"]],
  [{ cost: free, enabled: false }, []],
  [{ maxTokens: 2048 }, ["configuration: Output limit must fit the context window"]],
  [
    { cost: { ...free, input: 1, multiplier: 0.001 } },
    ["configuration.cost.multiplier: 倍率最多两位小数"],
  ],
])("the platform's model with %j", (change, expected) => {
  const input = { configuration: { ...configuration, ...change }, expectedVersion: 0 };
  expect(issues(PlatformModelInputSchema, input)).toEqual(expected);
});

const entryInput = { expectedVersion: 0, expectedCatalogVersion: 0, name: "A", configuration };

test.each([
  [{ id: "default" }, []],
  [{ name: "😀".repeat(100) }, []],
  [{ name: "😀".repeat(101) }, ["name: 最多 100 字"]],
  [{ name: "  " }, ["name: 请填写显示名称"]],
  [{ thinkingLevel: "high" }, [": 不支持思考的连接不能设置思考等级"]],
  [
    { configuration: { ...configuration, provider: "openai" } },
    ["configuration: 请选择兼容连接协议和接口地址"],
  ],
])("an entry with %j", (change, expected) => {
  expect(issues(PlatformModelEntryInputSchema, { ...entryInput, ...change })).toEqual(expected);
});

const noDefault = ": 必须保留一个启用的默认模型";
const repeated = ": 启用模型的模型 ID 不能重复";

/** Each entry as its model, in capitals when enabled, with "*" for the default. */
test.each([
  ["", []],
  ["a b", []],
  ["a* a", []],
  ["a* b*", [noDefault]],
  ["A* B a", []],
  ["A B", [noDefault]],
  ["A b*", [noDefault]],
  ["A* A A", [repeated, repeated]],
])("the entries %j", (list, expected) => {
  const entries = list
    .split(" ")
    .filter(Boolean)
    .map((text) => {
      const modelId = text.charAt(0);
      const enabled = modelId !== modelId.toLowerCase();
      return {
        id: "e",
        version: 1,
        name: "A",
        category: "工作",
        responsibilities: "",
        responsibilitiesNeedsReview: false,
        isDefault: text.endsWith("*"),
        hasKey: true,
        configuration: { ...configuration, modelId, enabled },
      };
    });
  expect(issues(PlatformModelEntriesSchema, entries)).toEqual(expected);
});

test("a category's members", () => {
  const member = { entryId: "e", priority: 0, strength: null, description: "" };
  const category = { expectedCatalogVersion: 0, name: "A", description: "", strengthRouting: true };
  expect(issues(PlatformModelCategoryInputSchema, { ...category, members: [member] })).toEqual([
    "members.0.priority: 优先级必须是正整数",
  ]);
});

const ownAddress = ["baseUrl: 此服务使用内置接口地址"];
const plainHttps = ["baseUrl: 请填写不含凭据或查询参数的 HTTPS 地址"];

test.each([
  ["parallel", undefined, []],
  ["parallel", "  ", []],
  ["keenable", "https://search.example", ownAddress],
  ["deepseek", "HTTPS://search.example/v1", []],
  ["deepseek", "http://search.example", plainHttps],
  ["deepseek", "https://me:secret@search.example", plainHttps],
  ["deepseek", "https://search.example?key=1", plainHttps],
  ["deepseek", "search.example", plainHttps],
])("web provider %s at %s", (provider, baseUrl, expected) => {
  const input = { provider, enabled: true, baseUrl };
  expect(issues(PlatformWebConfigurationSchema, input)).toEqual(expected);
});

const keyWithoutReplacing = ["apiKey: 替换密钥时必须填写新密钥，其他操作不能携带密钥"];

test.each([
  ["deepseek", { keyAction: "replace", apiKey: "key\n" }, []],
  ["deepseek", {}, []],
  ["deepseek", { keyAction: "replace" }, keyWithoutReplacing],
  ["deepseek", { apiKey: "key" }, keyWithoutReplacing],
  ["parallel", { keyAction: "replace", apiKey: "key" }, ["apiKey: 此服务不使用密钥"]],
])("saving %s with %j", (provider, key, expected) => {
  const input = { configuration: { provider, enabled: true }, expectedVersion: 0, ...key };
  expect(issues(PlatformWebInputSchema, input)).toEqual(expected);
});

test("the log of searches between two times", () => {
  const from = "2030-01-01T00:00:00Z";
  expect(PlatformWebRequestFilterSchema.parse(undefined)).toEqual({});
  expect(issues(PlatformWebRequestFilterSchema, { from, to: "2030-01-01T00:00:00.000Z" })).toEqual(
    [],
  );
  expect(issues(PlatformWebRequestFilterSchema, { from, to: "2029-12-31T23:59:59Z" })).toEqual([
    ": 开始时间不能晚于结束时间",
  ]);
});
