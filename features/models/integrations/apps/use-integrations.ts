import { useFocusEffect, useIsFocused } from "expo-router";
import { useCallback, useRef, useState, useSyncExternalStore } from "react";
import { rpc } from "#client/api/rpc.ts";
import { subscribeSessionGeneration } from "#client/session/session.ts";
import { connectionCatalogScope } from "#client/stores/connection-catalog.ts";
import type { Connection, ConnectionCatalogItem } from "#contract/tools/connections.ts";
import { useI18n } from "#i18n/t.ts";
import { catalogItemAccounts, catalogItemKey } from "#shared/integrations/catalog-accounts.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { connectApp } from "../connect-app.ts";
import { useMarketplace } from "../use-marketplace.ts";
import { useAppSnapshot } from "./use-app-snapshot.ts";
import { useMarkedActions } from "./use-marked-actions.ts";

export type IntegrationsState = ReturnType<typeof useIntegrations>;

export const renameMarker = ({ id }: Connection) => `rename:${id}`;
export const uninstallMarker = (app: ConnectionCatalogItem) => `uninstall:${catalogItemKey(app)}`;

/** Changes with the server, the session and the space. */
function useScopeKey(): string {
  // The selected space has no listeners, so it is read with each render and when the focus returns.
  useIsFocused();
  return useSyncExternalStore(subscribeSessionGeneration, () => connectionCatalogScope());
}

/** What the integrations screen shows, and what can be done on it. */
export function useIntegrations() {
  const { t } = useI18n();
  const key = useScopeKey();
  const apps = useAppSnapshot(key);
  const servers = useLoad((signal) => rpc("mcp/servers/list", {}, { signal }), {
    key,
    fallback: t("Could not load MCP servers"),
  });
  const installs = useLoad((signal) => rpc("capabilities/list", {}, { signal }), { key });
  const marketplace = useMarketplace();
  const { run, isBusy, error, clearError } = useMarkedActions();
  const connections = apps.data?.connections ?? [];

  const [opened, setOpened] = useState<{ key: string; app: string }>();
  const openAppKey = opened?.key === key ? opened.app : undefined;

  const connecting = useRef<AbortController>(undefined);
  useFocusEffect(useCallback(() => () => connecting.current?.abort(), []));

  /** Resolves when the apps are there. The other lists come in their own time. */
  function refresh() {
    for (const list of [servers, installs, marketplace]) void list.reload();
    return apps.reload();
  }

  const connect = (app: ConnectionCatalogItem) =>
    run(catalogItemKey(app), t("Could not connect"), async (isCurrent) => {
      connecting.current?.abort();
      const { signal } = (connecting.current = new AbortController());
      const result = await connectApp(app, connections, isCurrent, signal).catch(
        (failure: unknown) => {
          // The person has gone on to another app.
          if (signal.aborted) return undefined;
          throw failure;
        },
      );
      if (result?.status !== "connected") return;
      if (result.row) apps.updateAccount(result.row);
      await refresh();
    });

  async function revoke(account: Connection, isCurrent: () => boolean) {
    await rpc("connections/revoke", { connectionId: account.id });
    if (isCurrent()) apps.updateAccount({ ...account, status: "revoked" });
  }

  const revokeAccount = (account: Connection) =>
    run(account.id, t("Could not revoke connection"), async (isCurrent) => {
      await revoke(account, isCurrent);
      await refresh();
    });

  const uninstall = (app: ConnectionCatalogItem) =>
    run(uninstallMarker(app), t("Could not revoke connection"), async (isCurrent) => {
      const accounts = catalogItemAccounts(connections, app);
      async function revokeAll() {
        for (const account of accounts) if (isCurrent()) await revoke(account, isCurrent);
      }
      // Also after a failure: a revocation may have been stored although its answer got lost.
      if (accounts.length > 0) await revokeAll().finally(refresh);
      if (isCurrent()) setOpened((now) => (now?.app === catalogItemKey(app) ? undefined : now));
    });

  async function renameAccount(account: Connection, label: string) {
    const displayName = label.trim();
    if (displayName === "" || displayName === account.displayName) return;
    await run(renameMarker(account), t("Could not rename connection"), async (isCurrent) => {
      const renamed = await rpc("connections/rename", { connectionId: account.id, displayName });
      if (isCurrent()) apps.updateAccount(renamed);
    });
  }

  const removeSource = (id: string) =>
    run(id, t("Could not remove source"), async () => {
      await rpc("capabilities/remove", { id });
      installs.set((list) => list?.filter((install) => install.id !== id));
    });

  return {
    /** Undefined until the saved copy or the server's answer is there. */
    catalog: apps.data?.catalog,
    connections,
    servers,
    installs: installs.data,
    marketplace,
    error: error ?? apps.error,
    isBusy,
    /** The app whose detail is shown in place of the catalogue. */
    openApp: apps.data?.catalog.find((app) => catalogItemKey(app) === openAppKey),
    openDetail(app: string) {
      clearError();
      setOpened({ key, app });
    },
    closeDetail: () => setOpened(undefined),
    refresh,
    retry() {
      clearError();
      for (const list of [apps, servers, installs]) list.retry();
      if (marketplace.status === "partial") void marketplace.retry();
    },
    connect,
    revokeAccount,
    uninstall,
    renameAccount,
    removeSource,
  };
}
