/*
 * Gives a registry's entry its category and its place in the list. The word tables are built once,
 * when the module loads, and `pluginCategory` looks an entry up in them, while `comparePlugins` is
 * meant for sorting and combines the recommended list, the completeness of an entry and its names.
 */
import type { PluginMarketplaceEntry } from "#contract/tools/plugins.ts";
import type { PluginCategory } from "./plugin-categories.ts";

// How a server files and orders the registries' entries. The app shows them as they come.
// The tables are Maps, since a registry may name a plugin "constructor".

/** From each of the words, which are separated by white space, to its category. */
const byWord = (rows: [PluginCategory, string][]) =>
  new Map(rows.flatMap(([key, words]) => words.split(/\s+/).map((word) => [word, key] as const)));

const categoryOfAlias = byWord([
  ["productivity", "productivity"],
  ["code", "development developer-tools"],
  ["ops", "deployment monitoring observability security"],
  ["data", "database"],
  ["design", "media design"],
  ["marketing", "marketing"],
  ["finance", "finance"],
]);

/**
 * Names must match exactly, including case. A name that stood in two rows would get the category
 * of the later one, since a Map keeps the last value for a key.
 */
const categoryOfName = byWord([
  [
    "productivity",
    `google-drive google-calendar google-docs google-sheets google-slides outlook-calendar onedrive
    sharepoint todoist calendly calcom smartsheet wrike coda guru craft mem readwise trello lark
    feishu zoom fireflies otter fathom circleback plaud docusign typeform jotform gamma quo`,
  ],
  [
    "communication",
    `gmail outlook teams whatsapp-business ringcentral-phone ringcentral-chat intercom zoho-desk x
    stable`,
  ],
  [
    "sales",
    `salesforce salesforce-headless-360 hubspot gong clay outreach amplemarket attio hunter zoho-crm
    highlevel pitchbook shopify-store jobber`,
  ],
  [
    "marketing",
    `google-ads klaviyo customer-io mailerlite brevo semrush ahrefs similarweb x-ads meta-ads
    tiktok-for-business buffer beehiiv meltwater profound helena omneky godaddy`,
  ],
  [
    "finance",
    `stripe navan brex xero finance webull sp-global interactive-brokers daloopa robinhood coinbase
    etoro-trading x-money quickbooks-online zoho-books square finary`,
  ],
  ["people", "ashby greenhouse juicebox upwork workable workday gusto"],
  ["design", "figma framer excalidraw canva videogen html-css-to-image"],
  ["code", "github playwright"],
  ["data", "google-cloud-bigquery power-bi databricks-genie-one posthog-mcp statsig"],
  ["ops", "vanta tailscale servicenow"],
]);

/** The best first. */
const recommended = `github stripe vercel figma hubspot salesforce sentry supabase calcom zoom
  datadog attio intercom cloudflare neon docusign`.split(/\s+/);

/**
 * The name wins over the registry's category: "quo" is filed under "productivity" even if its
 * registry says "finance". A category that isn't among the aliases gives null and isn't passed on.
 */
export const pluginCategory = (
  entry: Pick<PluginMarketplaceEntry, "name" | "category">,
): PluginCategory | null =>
  categoryOfName.get(entry.name) ?? categoryOfAlias.get(entry.category ?? "") ?? null;

export const isRecommendedPlugin = ({ name }: Pick<PluginMarketplaceEntry, "name">): boolean =>
  recommended.includes(name);

/**
 * The position in the list, from 0 for "github" to 15 for "docusign". All others share 16, so they
 * tie here and the later criteria decide.
 */
const rank = (entry: PluginMarketplaceEntry) =>
  isRecommendedPlugin(entry) ? recommended.indexOf(entry.name) : recommended.length;

/**
 * 0 is complete, 1 lacks the description, 2 the logo and 3 both, so a missing logo weighs more
 * than a missing description.
 */
const gaps = ({ logo, description }: PluginMarketplaceEntry) =>
  (logo ? 0 : 2) + (description ? 0 : 1);

/** Recommended plugins first, then those with a logo and a description, then by name. */
export function comparePlugins(a: PluginMarketplaceEntry, b: PluginMarketplaceEntry): number {
  // In order of weight. The id comes last, so that two plugins with the same display name keep a
  // fixed order whatever order they arrive in.
  const differences = [
    rank(a) - rank(b),
    gaps(a) - gaps(b),
    a.displayName.localeCompare(b.displayName),
    a.id.localeCompare(b.id),
  ];
  return differences.find((difference) => difference !== 0) ?? 0;
}
