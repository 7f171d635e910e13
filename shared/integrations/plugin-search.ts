import type { PluginMarketplaceEntry } from "#contract/tools/plugins.ts";
import { isInPluginCategory } from "./plugin-categories.ts";

const wordsOf = (text: string) => text.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];

/** "goo dri", "drive goo" and "googledr" all find "Google Drive"; "oogle" doesn't. */
export function matchesWordPrefixes(text: string, query: string): boolean {
  const wanted = wordsOf(query);
  if (wanted.length === 0) return true;
  const words = wordsOf(text);
  const starts = [words.join(""), ...words];
  return wanted.every((prefix) => starts.some((start) => start.startsWith(prefix)));
}

export function matchesPluginQuery(entry: PluginMarketplaceEntry, query: string, extra = "") {
  const { name, displayName, description, category, keywords, domains } = entry;
  const texts = [name, displayName, description, category ?? "", extra, ...keywords, ...domains];
  return matchesWordPrefixes(texts.join(" "), query);
}

/** A plugin is also found by the translated label of its category. */
export function filterPlugins(
  entries: readonly PluginMarketplaceEntry[],
  query: string,
  category: string | null,
  categoryLabel: (category: string) => string,
): PluginMarketplaceEntry[] {
  return entries.filter(
    (entry) =>
      (!category || isInPluginCategory(entry, category)) &&
      matchesPluginQuery(entry, query, entry.category ? categoryLabel(entry.category) : ""),
  );
}

/** The plugins that bring skills alone. */
export const skillPacks = (entries: readonly PluginMarketplaceEntry[], query: string) =>
  entries.filter((entry) => !entry.hasConnector && matchesPluginQuery(entry, query));
