import type { ConnectionCatalogItem } from "#contract/tools/connections.ts";
import type { McpServer } from "#contract/tools/mcp-servers.ts";
import type { PluginMarketplaceEntry } from "#contract/tools/plugins.ts";
import { browsablePlugins } from "#shared/integrations/browsable-plugins.ts";
import { catalogItemKey } from "#shared/integrations/catalog-accounts.ts";
import {
  isInPluginCategory,
  OTHER_PLUGINS,
  type PluginCategory,
  pluginCategories,
} from "#shared/integrations/plugin-categories.ts";
import { filterPlugins, matchesWordPrefixes } from "#shared/integrations/plugin-search.ts";
import { filterConnectionCatalogItems } from "#shared/tools/connectors.ts";

export interface Search {
  text: string;
  /** Empty for all. */
  category: string;
}

export const isSearching = ({ text, category }: Search) => text.trim() !== "" || category !== "";

type Translate = (text: string) => string;

const categoryLabels = (t: Translate): Record<PluginCategory | typeof OTHER_PLUGINS, string> => ({
  productivity: t("Productivity"),
  communication: t("Communication"),
  sales: t("Sales & CRM"),
  marketing: t("Marketing"),
  finance: t("Finance"),
  people: t("Recruiting & HR"),
  design: t("Design"),
  code: t("Developer"),
  data: t("Data"),
  ops: t("Security & Ops"),
  other: t("More"),
});

export type Shelves = ReturnType<typeof shelve>;

/** What can be browsed, whatever is being searched for. */
export function shelve(
  apps: readonly ConnectionCatalogItem[],
  entries: readonly PluginMarketplaceEntry[],
  t: Translate,
) {
  const { plugins, pluginForApp } = browsablePlugins(entries, apps);
  const labels = new Map(Object.entries(categoryLabels(t)));
  const categoryLabel = (key: string) => labels.get(key) ?? key;
  const categories = pluginCategories([...plugins, ...pluginForApp.values()]);
  const sections = [...categories, OTHER_PLUGINS]
    .map((key) => ({ key, plugins: plugins.filter((entry) => isInPluginCategory(entry, key)) }))
    .filter((section) => section.plugins.length > 0);
  return { apps, plugins, pluginForApp, categories, categoryLabel, sections };
}

export type Found = ReturnType<typeof find>;

export function find(shelves: Shelves, servers: readonly McpServer[], { text, category }: Search) {
  const { apps, plugins, pluginForApp, categoryLabel } = shelves;
  const hasText = text.trim() !== "";

  /** An app has a category only through its plugin. */
  function isFoundInCategory(app: ConnectionCatalogItem) {
    const plugin = pluginForApp.get(catalogItemKey(app));
    if (!plugin || !isInPluginCategory(plugin, category)) return false;
    const byPlugin = filterPlugins([plugin], text, null, categoryLabel);
    return byPlugin.length > 0 || matchesWordPrefixes(app.name, text);
  }

  const isServerFound = ({ installId, name, description }: McpServer) =>
    !installId && matchesWordPrefixes(`${name} ${description}`, text);

  return {
    apps: category ? apps.filter(isFoundInCategory) : filterConnectionCatalogItems(apps, text),
    plugins: filterPlugins(plugins, text, category || null, categoryLabel),
    servers: hasText && !category ? servers.filter(isServerFound) : [],
  };
}
