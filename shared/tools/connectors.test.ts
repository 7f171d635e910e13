/*
 * Checks how apps are matched by their various spellings, how the catalogue is split into tiles
 * and a list, and how connect cards change once an app is connected. The items are chosen so that
 * slug and name disagree, which shows which of the two a match went by.
 */
import { expect, test } from "vitest";
import type { ConnectionCatalogItem } from "#contract/tools/connections.ts";
import { appConnectCard, appConnectedInput, connectedAppBlocks } from "./app-connections.ts";
import {
  buildFeaturedConnectorTiles,
  featuredConnectorProvidersMatch,
  filterConnectionCatalogItems,
  matchAppCatalog,
  matchFeaturedConnectorId,
} from "./connectors.ts";

/**
 * The name defaults to the slug for cases where only one spelling matters.
 */
const item = (slug: string, name = slug): ConnectionCatalogItem => ({
  connectorId: "composio",
  slug,
  name,
  logo: null,
  connected: false,
  noAuth: false,
});

// "calendar" is only part of an alias, and "-" normalizes to an empty key; neither names an app.
test.each([
  ["Google Calendar", "google-calendar"],
  ["GCal", "google-calendar"],
  ["google_drive", "google-drive"],
  ["calendar", null],
  ["-", null],
])("%s names %s", (text, id) => {
  expect(matchFeaturedConnectorId(text)).toBe(id);
});

test("two unknown apps are not the same one", () => {
  expect(featuredConnectorProvidersMatch("linear", "asana")).toBe(false);
  expect(featuredConnectorProvidersMatch("linear", "linear")).toBe(true);
  expect(featuredConnectorProvidersMatch("gcal", "Google Calendar")).toBe(true);
});

/**
 * "gmail" is recognised by its slug alone and "x" by its name alone.
 */
const items = [item("linear", "Linear"), item("gmail", "Mail"), item("x", "Slack")];

test("featured apps stand in tiles and are listed only when searched for", () => {
  const tiles = buildFeaturedConnectorTiles(items).map((tile) => [tile.item?.slug, tile.missing]);
  expect(tiles).toEqual([
    ["gmail", false],
    [undefined, true],
    [undefined, true],
    ["x", false],
    [undefined, true],
  ]);
  // With an empty catalogue no tile counts as missing.
  expect(buildFeaturedConnectorTiles([]).some(({ missing }) => missing)).toBe(false);
  const listed = (query: string) => filterConnectionCatalogItems(items, query).map((i) => i.slug);
  expect(listed("  ")).toEqual(["linear"]);
  expect(listed(" MAIL")).toEqual(["gmail"]);
});

test("a bot finds an app by its exact name before its other names", () => {
  expect(matchAppCatalog(items, " linear ")).toBe(items[0]);
  // No slug or name reads "Google Mail", so this goes through the alias to the slug "gmail".
  expect(matchAppCatalog(items, "Google Mail")).toBe(items[1]);
  expect(matchAppCatalog(items, "asana")).toBeUndefined();
});

test("the cards of a connected app say so, those of others stay", () => {
  const calendar = appConnectCard(item("google_calendar"));
  // Removes connectorId from the card; the expectations below treat such a card as one of
  // "composio".
  const { connectorId: _, ...old } = appConnectCard(item("Linear"));
  const blocks = [calendar, old, { kind: "text" as const, text: "" }];
  expect(calendar.description).toBe("Search events and schedule meetings.");
  // "gcal" reaches the card of "google_calendar" because both are aliases of one featured app.
  expect(connectedAppBlocks(blocks, "composio", "gcal")).toEqual([
    { ...calendar, status: "connected" },
    old,
    blocks[2],
  ]);
  expect(connectedAppBlocks(blocks, "composio", "linear")[1]).toMatchObject({
    status: "connected",
  });
  expect(connectedAppBlocks(blocks, "other", "linear")).toEqual(blocks);
  expect(appConnectedInput("b", "t", old)).toEqual({
    botId: "b",
    threadId: "t",
    connectorId: "composio",
    provider: "Linear",
  });
});
