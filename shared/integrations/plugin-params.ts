import { absoluteUrl } from "#contract/addresses/urls.ts";
import type { CapabilityInstall } from "#contract/tools/capabilities.ts";
import type { ConnectionCatalogItem } from "#contract/tools/connections.ts";
import type { PluginMarketplaceEntry } from "#contract/tools/plugins.ts";

/** The route parameters of the plugin screen. */
export type PluginParams = {
  source: string;
  installedSource: string;
  name: string;
  description?: string;
  logo?: string;
  site?: string;
  /** With `managedSlug`: the app of the catalogue that the plugin stands for. */
  managedConnectorId?: string;
  managedSlug?: string;
  /** "1" offers the plugin's skills alone. */
  skillsOnly?: string;
};

/** The website whose icon stands for the plugin. A repository's page has no icon of its own. */
export function pluginSite(
  entry: Pick<PluginMarketplaceEntry, "domains" | "homepage">,
): string | null {
  const [host] = (entry.domains[0] ?? "").replace(/^https?:\/\//i, "").split("/");
  if (host) return `https://${host}`;
  const homepage = absoluteUrl(entry.homepage ?? "");
  return homepage && !homepage.hostname.endsWith("github.com") ? homepage.origin : null;
}

export function pluginParams(entry: PluginMarketplaceEntry): PluginParams {
  const { source, installedSource, displayName, description, logo } = entry;
  const site = pluginSite(entry);
  return {
    source,
    installedSource,
    name: displayName,
    ...(description && { description }),
    ...(logo && { logo }),
    ...(site && { site }),
  };
}

export const managedPluginParams = (
  entry: PluginMarketplaceEntry,
  app: ConnectionCatalogItem,
): PluginParams => ({
  ...pluginParams(entry),
  name: app.name,
  ...(app.logo && { logo: app.logo }),
  managedConnectorId: app.connectorId,
  managedSlug: app.slug,
});

/** With the logo and the description of its catalogue entry, if it has one. */
export function installedPluginParams(
  { source, name }: Pick<CapabilityInstall, "source" | "name">,
  entries: readonly PluginMarketplaceEntry[],
): PluginParams {
  const entry = entries.find(({ installedSource }) => installedSource === source);
  return entry ? pluginParams(entry) : { source, installedSource: source, name };
}

/** For the address of a repository that somebody has pasted. */
export function gitImportParams(text: string): PluginParams {
  const source = text.trim().replace(/\/$/, "");
  return { source, installedSource: source, name: source.split("/").at(-1) || source };
}

/** Where a plugin's files can be read. A source names a folder of its repository after "#". */
export function sourceHref(source: string, revision?: string): string {
  const [repository = "", path] = source.split("#");
  return path ? `${repository}/tree/${revision ?? "HEAD"}/${path}` : repository;
}
