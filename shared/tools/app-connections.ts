/*
 * Makes the cards that ask to connect an app and marks them once the app is connected.
 * appConnectCard builds a card from a catalog item; later matchesAppConnection finds the cards for
 * a connector and provider, and connectedAppBlocks updates them. Nothing is changed in place.
 */
import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";
import type { ConnectionCatalogItem } from "#contract/tools/connections.ts";
import { featuredConnectorProvidersMatch } from "./connectors.ts";

export type AppConnectBlock = MessageBlockOf<"app_connect">;

/**
 * Stands in for a card without a connectorId, both when matching and when reporting, so the two
 * agree on which connector is meant.
 */
const defaultConnector = "composio";

export const APP_CONNECT_DESCRIPTIONS: readonly (readonly [string, string])[] = [
  ["slack", "Search, read, and send messages."],
  ["gmail", "Search, read, draft, and send email."],
  ["googlecalendar", "Search events and schedule meetings."],
  ["notion", "Search and edit pages and databases."],
  ["googledocs", "Draft and edit documents."],
  ["hackernews", "Search stories and discussions."],
];

/**
 * Both sides are lowercased first, so "Gmail" and "gmail" reach the comparison as the same text.
 */
function isSameProvider(one: string, other: string): boolean {
  return featuredConnectorProvidersMatch(one.toLowerCase(), other.toLowerCase());
}

/** The card with which a bot asks to connect an app. */
export function appConnectCard(
  item: Omit<ConnectionCatalogItem, "noAuth" | "logo"> & { logo?: string | null },
): AppConnectBlock {
  // The first matching entry counts; an app that isn't listed gets an empty description.
  const described = APP_CONNECT_DESCRIPTIONS.find(([key]) => isSameProvider(key, item.slug));
  return {
    kind: "app_connect",
    connectorId: item.connectorId,
    provider: item.slug,
    name: item.name,
    description: described?.[1] ?? "",
    logo: item.logo ?? null,
    status: item.connected ? "connected" : "pending",
  };
}

export function matchesAppConnection(
  block: MessageBlock,
  connectorId: string,
  provider: string,
): block is AppConnectBlock {
  return (
    block.kind === "app_connect" &&
    (block.connectorId ?? defaultConnector) === connectorId &&
    isSameProvider(block.provider, provider)
  );
}

/** The blocks once an app is connected: the cards that asked for it say so. */
export function connectedAppBlocks(
  blocks: readonly MessageBlock[],
  connectorId: string,
  provider: string,
): MessageBlock[] {
  // The array is new even when no card matches, so comparing it with the old one doesn't tell
  // whether anything changed. Blocks that don't match stay the same objects.
  return blocks.map((block) =>
    matchesAppConnection(block, connectorId, provider) ? { ...block, status: "connected" } : block,
  );
}

/** What "onboarding/appConnected" is told about a card whose app has been connected. */
export function appConnectedInput(
  botId: string,
  threadId: string,
  block: Pick<AppConnectBlock, "connectorId" | "provider">,
  messageId?: string,
) {
  // An undefined messageId is left out altogether, not passed on as a key without a value.
  return {
    botId,
    threadId,
    ...(messageId !== undefined && { messageId }),
    connectorId: block.connectorId ?? defaultConnector,
    provider: block.provider,
  };
}
