import type { ConnectionCatalogItem } from "#contract/tools/connections.ts";
import type { PluginMarketplaceEntry } from "#contract/tools/plugins.ts";
import { normalizeConnectorKey } from "../tools/connectors.ts";
import { catalogItemKey } from "./catalog-accounts.ts";

/** What the spellings of one brand have in common: "GitHub MCP" and "github" give "github". */
function brandKey(text: string): string {
  const key = normalizeConnectorKey(text).replace(/(.)mcp$/, "$1");
  return key === "teams" ? "microsoftteams" : key;
}

/** A name without Latin letters or digits has no key, or it would match every other such name. */
const brandKeys = (...names: string[]) => names.map(brandKey).filter((key) => key !== "");

/** Indexes the apps once, since hundreds of plugins are matched against hundreds of apps. */
function appFinder(apps: readonly ConnectionCatalogItem[]) {
  const firstPlace = new Map<string, number>();
  for (const [place, { name, slug }] of apps.entries()) {
    for (const key of brandKeys(name, slug)) if (!firstPlace.has(key)) firstPlace.set(key, place);
  }
  return ({ displayName, name }: PluginMarketplaceEntry): ConnectionCatalogItem | undefined =>
    apps[Math.min(...brandKeys(displayName, name).map((key) => firstPlace.get(key) ?? Infinity))];
}

/** The first app of the catalogue that is of the plugin's brand. */
export const managedAppFor = (
  entry: PluginMarketplaceEntry,
  apps: readonly ConnectionCatalogItem[],
) => appFinder(apps)(entry);

export interface BrowsablePlugins {
  /** Those with a connector that stand for no app, one for each brand. */
  plugins: PluginMarketplaceEntry[];
  /** By `catalogItemKey`: the plugin that brings skills for an app, and is reached through it. */
  pluginForApp: Map<string, PluginMarketplaceEntry>;
}

export function browsablePlugins(
  entries: readonly PluginMarketplaceEntry[],
  apps: readonly ConnectionCatalogItem[],
): BrowsablePlugins {
  const findApp = appFinder(apps);
  const { plugins, pluginForApp }: BrowsablePlugins = { plugins: [], pluginForApp: new Map() };
  const offered = new Set<string>();
  for (const entry of entries) {
    const app = findApp(entry);
    const keys = brandKeys(entry.displayName, entry.name);
    if (app) {
      const appKey = catalogItemKey(app);
      if (entry.skillCount > 0 && !pluginForApp.has(appKey)) pluginForApp.set(appKey, entry);
    } else if (entry.hasConnector && !keys.some((key) => offered.has(key))) {
      for (const key of keys) offered.add(key);
      plugins.push(entry);
    }
  }
  return { plugins, pluginForApp };
}
