import { z } from "zod";

const Price = z.number().min(0).max(1000);

/** In US dollars for a million tokens. */
export const PlatformModelPricesSchema = z.object({
  input: Price,
  output: Price,
  cacheRead: Price,
  cacheWrite: Price,
  /** Applies to all four. */
  multiplier: z
    .number("倍率必须大于 0")
    .gt(0, "倍率必须大于 0")
    .max(100, "倍率最多 100")
    .refine((factor) => Number(factor.toFixed(2)) === factor, "倍率最多两位小数")
    .default(1),
});

const TokenKind = z.enum(["input", "output", "cacheRead", "cacheWrite"]);
type TokenKind = z.infer<typeof TokenKind>;

export type EffectivePrices = Record<TokenKind, number>;
export type ModelPrices = EffectivePrices & { multiplier?: number | null };

export function platformModelEffectiveCost(prices: ModelPrices): EffectivePrices {
  const factor = prices.multiplier ?? 1;
  return {
    input: prices.input * factor,
    output: prices.output * factor,
    cacheRead: prices.cacheRead * factor,
    cacheWrite: prices.cacheWrite * factor,
  };
}

const TokenCount = z.int().min(0);

const CallUsage = z.object({
  inputTokens: TokenCount,
  outputTokens: TokenCount,
  cacheReadTokens: TokenCount.nullish(),
  cacheWriteTokens: TokenCount.nullish(),
  /** Part of `cacheWriteTokens`. */
  cacheWrite1hTokens: TokenCount.nullish(),
});

/** In US dollars, not rounded. Null when the counts make no sense. */
export function platformModelCost(
  usage: z.infer<typeof CallUsage>,
  prices: ModelPrices,
): number | null {
  const counts = CallUsage.safeParse(usage).data;
  if (!counts) return null;
  const price = platformModelEffectiveCost(prices);
  const millionfold =
    counts.inputTokens * price.input +
    counts.outputTokens * price.output +
    (counts.cacheReadTokens ?? 0) * price.cacheRead +
    (counts.cacheWriteTokens ?? 0) * price.cacheWrite;
  return millionfold / 1_000_000;
}

/** What one model call cost, by kind of token. Null stands for what nobody reported. */
export const PlatformModelBillingSchema = z.object({
  multiplier: z.number(),
  totalTokens: z.number().nullable(),
  lines: z.array(
    z.object({
      kind: TokenKind,
      tokens: z.number().nullable(),
      /** For a million tokens, before and after the multiplier. */
      basePrice: z.number(),
      effectivePrice: z.number(),
      costUsd: z.number().nullable(),
    }),
  ),
});
export type PlatformModelBilling = z.infer<typeof PlatformModelBillingSchema>;

const ReportedUsage = z.object({
  inputTokens: TokenCount.nullish(),
  outputTokens: TokenCount.nullish(),
  cacheReadTokens: TokenCount.nullish(),
  cacheWriteTokens: TokenCount.nullish(),
  totalTokens: TokenCount.nullish(),
});

/** Reads stored prices and counts of any age. Null without valid prices. */
export function platformModelBilling(cost: unknown, usage: unknown): PlatformModelBilling | null {
  const prices = PlatformModelPricesSchema.safeParse(cost).data;
  if (!prices) return null;
  const counts = ReportedUsage.safeParse(usage).data ?? {};
  const effective = platformModelEffectiveCost(prices);
  const lines = TokenKind.options.map((kind) => {
    const tokens = counts[`${kind}Tokens`] ?? null;
    const effectivePrice = effective[kind];
    const costUsd = tokens === null ? null : (tokens * effectivePrice) / 1_000_000;
    return { kind, tokens, basePrice: prices[kind], effectivePrice, costUsd };
  });
  const totalTokens = counts.totalTokens ?? sumOfAll(lines.map(({ tokens }) => tokens));
  return { multiplier: prices.multiplier, totalTokens, lines };
}

function sumOfAll(counts: (number | null)[]): number | null {
  const sum = counts.reduce((total, count) =>
    total === null || count === null ? null : total + count,
  );
  return Number.isSafeInteger(sum) ? sum : null;
}
