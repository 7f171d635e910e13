import { expect, test } from "vitest";
import {
  PlatformModelPricesSchema,
  platformModelBilling,
  platformModelCost,
} from "./model-prices.ts";

const prices = { input: 2, output: 8, cacheRead: 0.5, cacheWrite: 2.5 };
const usage = { inputTokens: 1000, outputTokens: 500 };
const cached = { ...usage, cacheReadTokens: 200, cacheWriteTokens: 0 };

test.each([
  [usage, prices, 0.006],
  [{ ...usage, cacheWrite1hTokens: 10 }, prices, 0.006],
  [cached, { ...prices, multiplier: 1.5 }, 0.00915],
  [{ ...usage, outputTokens: Number.NaN }, prices, null],
  [{ ...usage, outputTokens: 1.5 }, prices, null],
  [{ ...usage, cacheReadTokens: -1 }, prices, null],
])("%j at %j", (counts, cost, dollars) => {
  expect(platformModelCost(counts, cost)).toBe(dollars);
});

test("the lines of a bill", () => {
  expect(platformModelBilling({ ...prices, multiplier: 1.5 }, cached)).toEqual({
    multiplier: 1.5,
    totalTokens: 1700,
    lines: [
      { kind: "input", tokens: 1000, basePrice: 2, effectivePrice: 3, costUsd: 0.003 },
      { kind: "output", tokens: 500, basePrice: 8, effectivePrice: 12, costUsd: 0.006 },
      { kind: "cacheRead", tokens: 200, basePrice: 0.5, effectivePrice: 0.75, costUsd: 0.00015 },
      { kind: "cacheWrite", tokens: 0, basePrice: 2.5, effectivePrice: 3.75, costUsd: 0 },
    ],
  });
});

test.each([
  [{ totalTokens: 42 }, 42],
  [{ ...cached, inputTokens: -5, totalTokens: 42 }, null],
  [usage, null],
  [undefined, null],
])("a bill over the incomplete counts %j", (counts, totalTokens) => {
  const bill = platformModelBilling(prices, counts);
  expect(bill?.totalTokens).toBe(totalTokens);
  expect(bill?.lines.at(-1)).toMatchObject({ tokens: null, costUsd: null });
});

test.each([{ multiplier: 0 }, { multiplier: 100.5 }, { input: 1000.01 }])(
  "no bill at %j",
  (wrong) => {
    expect(platformModelBilling({ ...prices, ...wrong }, cached)).toBeNull();
  },
);

test.each([
  [1.15, undefined],
  [100, undefined],
  [1.155, ["倍率最多两位小数"]],
  [100.5, ["倍率最多 100"]],
  [0, ["倍率必须大于 0"]],
  ["2", ["倍率必须大于 0"]],
])("multiplier %j", (multiplier, messages) => {
  const { error } = PlatformModelPricesSchema.safeParse({ ...prices, multiplier });
  expect(error?.issues.map(({ message }) => message)).toEqual(messages);
});
