export const formatCount = (count: number | null | undefined, locale: string): string =>
  count == null ? "—" : new Intl.NumberFormat(locale).format(count);

/** Less than a cent is not rounded to nothing. Undefined for a cost that isn't known. */
export function formatCost(usd: number | null | undefined, locale: string): string | undefined {
  if (usd == null) return undefined;
  const dollars = new Intl.NumberFormat(locale, { style: "currency", currency: "USD" });
  return usd > 0 && usd < 0.01 ? `<${dollars.format(0.01)}` : dollars.format(usd);
}
