/*
 * Turns connections and the catalogue's apps into what "@" can offer or recognise. Both lists put
 * connections before apps and borrow a connection's logo from the app that matches it. The
 * composer's list leaves out connections that aren't connected, while the list of targets takes
 * them whatever their status.
 */
import type { Connection, ConnectionCatalogItem } from "#contract/tools/connections.ts";
import type { ConnectorMention } from "./mentions.ts";

type App = Pick<ConnectionCatalogItem, "connectorId" | "slug" | "name" | "logo">;
type OfferedApp = App & Pick<ConnectionCatalogItem, "connected" | "noAuth">;
type NamedConnection = Pick<Connection, "id" | "displayName" | "connectorId" | "provider">;
type OwnConnection = NamedConnection & Pick<Connection, "status">;

const isSameText = (one: string, other: string) => one.toLowerCase() === other.toLowerCase();
/**
 * The prefix tells an app from a connection: toThreadMentionPayload sends no id that starts with
 * "catalog:".
 */
const catalogId = ({ connectorId, slug }: App) => `catalog:${connectorId}:${slug}`;

export function connectionIsCatalogApp(
  connection: Pick<Connection, "connectorId" | "provider">,
  app: Pick<App, "connectorId" | "slug">,
): boolean {
  return (
    app.connectorId === connection.connectorId && app.slug === connection.provider.toLowerCase()
  );
}

export function catalogAppForConnection<Item extends App>(
  connection: NamedConnection,
  apps: readonly Item[],
): Item | undefined {
  // The whole catalogue is searched by connector and slug before any name counts. In a single
  // pass, an earlier app that merely shares the display name could win over the exact one.
  return (
    apps.find((app) => connectionIsCatalogApp(connection, app)) ??
    apps.find(({ name }) => isSameText(name, connection.displayName))
  );
}

export type ConnectorOption = Omit<ConnectorMention, "kind" | "subtitle">;

/** What the composer offers: the connected apps, then those that could be connected. */
export function mentionConnectorsFrom(
  connections: readonly OwnConnection[],
  apps: readonly OfferedApp[],
): ConnectorOption[] {
  const connected = connections.filter(({ status }) => status === "connected");
  // The connector isn't compared, so an app reached through one connector also hides its namesake
  // from another. Connections that aren't connected hide nothing, and their app can still be
  // offered for connecting.
  const isTaken = ({ slug, name }: App) =>
    connected.some(
      ({ provider, displayName }) => isSameText(provider, slug) || isSameText(displayName, name),
    );
  return [
    ...connected.map((connection) => ({
      id: connection.id,
      name: connection.displayName,
      authStatus: "connected" as const,
      connectionId: connection.id,
      logo: catalogAppForConnection(connection, apps)?.logo ?? null,
    })),
    ...apps
      .filter((app) => !app.connected && !app.noAuth && !isTaken(app))
      .map((app) => ({
        id: catalogId(app),
        name: app.name,
        authStatus: "needs_auth" as const,
        logo: app.logo,
      })),
  ];
}

/** Everything that a message may mean by a connector's name. Of equal names the first counts. */
export function connectorMentionTargets(
  connections: readonly NamedConnection[],
  apps: readonly App[],
): { id: string; name: string; logo: string | null }[] {
  // Connections stand first because the filter below keeps the first of equal names: a connection
  // "GitHub" wins over the app "github".
  const all = [
    ...connections.map((connection) => ({
      id: connection.id,
      name: connection.displayName.trim(),
      logo: catalogAppForConnection(connection, apps)?.logo ?? null,
    })),
    ...apps.map((app) => ({ id: catalogId(app), name: app.name.trim(), logo: app.logo })),
  ];
  // Starting with the empty name drops entries whose name is blank after trimming.
  const taken = new Set([""]);
  return all.filter(({ name }) => {
    const key = name.toLowerCase();
    if (taken.has(key)) return false;
    taken.add(key);
    return true;
  });
}
