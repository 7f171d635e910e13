/*
 * Recognises a handful of featured apps under their many spellings and arranges a connection
 * catalogue around them. Text is normalized and looked up in an alias map built once at load, and
 * the tiles, the filter and the app search all rest on that lookup. Featured apps get tiles in a
 * fixed order, whereas the list without a query holds the others.
 */
import type { ConnectionCatalogItem } from "#contract/tools/connections.ts";

export const CONNECTION_CATALOG_PAGE_SIZE = 60;
export const EMPTY_PLUGIN_CATALOG_MESSAGE =
  "Configure a plugin catalog on the server to connect apps.";

/** The apps that stand before all others, in this order. */
export const FEATURED_CONNECTOR_IDS = [
  "gmail",
  "google-calendar",
  "google-drive",
  "slack",
  "notion",
] as const;
/**
 * Derived from the list, so a new id doesn't compile until it has a label and aliases below.
 */
export type FeaturedConnectorId = (typeof FEATURED_CONNECTOR_IDS)[number];

export const FEATURED_CONNECTOR_LABELS: Readonly<Record<FeaturedConnectorId, string>> = {
  gmail: "Gmail",
  "google-calendar": "Google Calendar",
  "google-drive": "Google Drive",
  slack: "Slack",
  notion: "Notion",
};

/** Each catalogue, and each bot, has its own way to write them. */
export const FEATURED_CONNECTOR_ALIASES: Readonly<Record<FeaturedConnectorId, readonly string[]>> =
  {
    gmail: ["gmail", "googlemail", "google mail"],
    "google-calendar": ["googlecalendar", "google calendar", "google_calendar", "gcal"],
    "google-drive": ["googledrive", "google drive", "google_drive", "gdrive"],
    slack: ["slack", "slackbot"],
    notion: ["notion", "notion.so"],
  };

/**
 * "Google Drive" and "google_drive" both become "googledrive". Text without ASCII letters or
 * digits becomes an empty key, which no alias has.
 */
export function normalizeConnectorKey(text: string): string {
  return text.toLowerCase().replace(/[^a-z0-9]/g, "");
}

/**
 * The ids themselves are not added, so the aliases of each must cover its own spelling, as
 * "googlecalendar" does for "google-calendar". If two apps shared a key, the later one would win.
 */
const featuredIds = new Map(
  FEATURED_CONNECTOR_IDS.flatMap((id) =>
    FEATURED_CONNECTOR_ALIASES[id].map((alias) => [normalizeConnectorKey(alias), id] as const),
  ),
);

/**
 * Compares the whole key, so "calendar" alone finds nothing.
 */
export function matchFeaturedConnectorId(text: string): FeaturedConnectorId | null {
  return featuredIds.get(normalizeConnectorKey(text)) ?? null;
}

/** Names that stand for no featured connector only match when they are the same. */
export function featuredConnectorProvidersMatch(one: string, other: string): boolean {
  // Two unknown names both give null here; without the null check below, "linear" and "asana"
  // would match.
  const id = matchFeaturedConnectorId(one);
  return one === other || (id !== null && id === matchFeaturedConnectorId(other));
}

type NamedItem = Pick<ConnectionCatalogItem, "slug" | "name">;

const isNamed = (item: NamedItem, id: FeaturedConnectorId) =>
  [item.slug, item.name].some((text) => matchFeaturedConnectorId(text) === id);

export function resolveFeaturedCatalogItem<Item extends NamedItem>(
  id: FeaturedConnectorId,
  items: readonly Item[],
): Item | undefined {
  // The first match in catalogue order wins if several items name the same app.
  return items.find((item) => isNamed(item, id));
}

export interface FeaturedConnectorTile<Item = ConnectionCatalogItem> {
  id: FeaturedConnectorId;
  label: string;
  item: Item | undefined;
  /** The server has a catalogue, but not with this app. */
  missing: boolean;
}

export function buildFeaturedConnectorTiles<Item extends NamedItem>(
  items: readonly Item[],
): FeaturedConnectorTile<Item>[] {
  return FEATURED_CONNECTOR_IDS.map((id) => {
    const item = resolveFeaturedCatalogItem(id, items);
    // An empty catalogue makes no app missing, since there is nothing yet to compare with.
    const missing = items.length > 0 && item === undefined;
    return { id, label: FEATURED_CONNECTOR_LABELS[id], item, missing };
  });
}

/** Without a query, those that have no tile of their own. */
export function filterConnectionCatalogItems<
  Item extends Pick<ConnectionCatalogItem, "slug" | "name" | "connectorId">,
>(items: readonly Item[], query: string): Item[] {
  const wanted = query.trim().toLowerCase();
  if (wanted === "") {
    // An item is left out if either its slug or its name is featured, so slug "x" with the name
    // "Slack" is too.
    return items.filter(({ slug, name }) =>
      [slug, name].every((text) => matchFeaturedConnectorId(text) === null),
    );
  }
  // A search covers the whole catalogue, featured apps included, and accepts any part of a text.
  return items.filter(({ name, slug, connectorId }) =>
    [name, slug, connectorId].some((text) => text.toLowerCase().includes(wanted)),
  );
}

/** The app that a bot asks for. */
export function matchAppCatalog<Item extends NamedItem>(
  items: readonly Item[],
  query: string,
): Item | undefined {
  const wanted = query.trim().toLowerCase();
  const isExact = ({ slug, name }: Item) =>
    [slug, name].some((text) => text.toLowerCase() === wanted);
  // Stays null for an unknown app; the check below keeps that null from matching the first unknown
  // slug.
  const id = matchFeaturedConnectorId(wanted);
  // The exact search runs through all items before aliases are tried, so an earlier alias match
  // can't displace a later exact one. The alias search looks at slugs only.
  return (
    items.find(isExact) ??
    items.find(({ slug }) => id !== null && matchFeaturedConnectorId(slug) === id)
  );
}
