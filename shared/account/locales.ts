/**
 * Picks the interface language for a device's language tag, with English as the fallback, and
 * tells separately which way a tag's text runs. Case, surrounding spaces and the choice between
 * "-" and "_" make no difference to either.
 */
const traditionalChinese = new Set(["hant", "tw", "hk", "mo"]);
const rightToLeft = new Set(["ar", "fa", "he", "ur"]);

/** The supported language that a device's language tag stands for. */
export function matchUiLocale<Locale extends string>(
  tag: string | null | undefined,
  supported: readonly Locale[],
): Locale | "en" {
  const candidate = candidateFor(tag ?? "");
  return supported.find((locale) => locale === candidate) ?? "en";
}

function candidateFor(tag: string): string {
  const [language = "", region = ""] = tag.trim().toLowerCase().replaceAll("_", "-").split("-");
  switch (language) {
    case "pt":
      return "pt-BR";
    case "iw": // what older devices call Hebrew
      return "he";
    case "zh":
      // Only the tag's second part counts: "zh-Hant-HK" is Traditional through "hant", while a
      // bare "zh" becomes "zh-CN".
      return traditionalChinese.has(region) ? "zh-TW" : "zh-CN";
    default:
      return language;
  }
}

export function textDirectionForLocale(tag: string): "rtl" | "ltr" {
  const [language = ""] = tag.trim().toLowerCase().split(/[-_]/, 1);
  return rightToLeft.has(language) ? "rtl" : "ltr";
}
