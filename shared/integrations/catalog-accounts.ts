import type { Connection, ConnectionCatalogItem } from "#contract/tools/connections.ts";

type AppId = Pick<ConnectionCatalogItem, "connectorId" | "slug">;

/** Names an app of the catalogue across screens, route parameters and busy markers. */
export const catalogItemKey = ({ connectorId, slug }: AppId): string => `${connectorId}:${slug}`;

/** A revoked or failed connection is no account. */
export function catalogItemAccounts(connections: readonly Connection[], app: AppId): Connection[] {
  return connections.filter(
    ({ connectorId, provider, status }) =>
      connectorId === app.connectorId &&
      provider === app.slug &&
      (status === "connected" || status === "pending"),
  );
}

export function isCatalogItemConnected(
  connections: readonly Connection[],
  app: AppId & Pick<ConnectionCatalogItem, "connected">,
): boolean {
  return (
    app.connected ||
    catalogItemAccounts(connections, app).some(({ status }) => status === "connected")
  );
}

/** "Gmail", then "Gmail 2" and so on, passing over the labels that are taken. */
export function nextCatalogAccountLabel(
  connections: readonly Connection[],
  app: AppId & Pick<ConnectionCatalogItem, "name">,
): string {
  const accounts = catalogItemAccounts(connections, app);
  const taken = new Set(accounts.map(({ displayName }) => displayName));
  const label = (number: number) => (number === 1 ? app.name : `${app.name} ${number}`);
  let number = accounts.filter(({ status }) => status === "connected").length + 1;
  while (taken.has(label(number))) number += 1;
  return label(number);
}
