import type { PluginMarketplaceEntry } from "#contract/tools/plugins.ts";

/** In the order in which they are shown. */
export const PLUGIN_CATEGORIES = [
  "productivity",
  "communication",
  "sales",
  "marketing",
  "finance",
  "people",
  "design",
  "code",
  "data",
  "ops",
] as const;
export type PluginCategory = (typeof PLUGIN_CATEGORIES)[number];

/** Stands for the entries that have no category. */
export const OTHER_PLUGINS = "other";

/** The categories that some entry has. */
export const pluginCategories = (
  entries: readonly Pick<PluginMarketplaceEntry, "category">[],
): PluginCategory[] =>
  PLUGIN_CATEGORIES.filter((key) => entries.some(({ category }) => category === key));

export const isInPluginCategory = (entry: Pick<PluginMarketplaceEntry, "category">, key: string) =>
  entry.category === (key === OTHER_PLUGINS ? null : key);
