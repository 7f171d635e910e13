import { useEffect } from "react";
import { rpc } from "#client/api/rpc.ts";
import {
  integrationsCacheScope,
  type IntegrationsScope,
  isIntegrationsScopeCurrent,
  persistedIntegrationsCacheScope,
} from "#client/saved/cache-scope.ts";
import {
  readIntegrationsCache,
  type SavedIntegrations,
  writeIntegrationsCache,
} from "#client/saved/integrations.ts";
import type { Connection } from "#contract/tools/connections.ts";
import { useI18n } from "#i18n/t.ts";
import { isCatalogItemConnected } from "#shared/integrations/catalog-accounts.ts";
import { useLoad } from "#ui/hooks/use-load.ts";

export interface AppSnapshot extends SavedIntegrations {
  scope: IntegrationsScope;
}

async function loadSaved(): Promise<AppSnapshot | undefined> {
  const scope = (await persistedIntegrationsCacheScope()) ?? (await integrationsCacheScope());
  const lists = readIntegrationsCache(scope);
  return lists ? { scope, ...lists } : undefined;
}

async function loadFresh(signal: AbortSignal): Promise<AppSnapshot> {
  const scope = await integrationsCacheScope();
  const catalog = await rpc("connections/catalog", {}, { signal });
  const connections = await rpc("connections/list", {}, { signal });
  return { scope, catalog, connections };
}

/** The apps and the person's accounts at them: the saved copy at once, then the server's. */
export function useAppSnapshot(scopeKey: string) {
  const { t } = useI18n();
  const saved = useLoad(loadSaved, { key: scopeKey, when: "once" });
  const fresh = useLoad(loadFresh, { key: scopeKey, fallback: t("Could not load integrations") });

  useEffect(() => {
    if (!fresh.data) return;
    const { scope, ...lists } = fresh.data;
    if (isIntegrationsScopeCurrent(scope)) writeIntegrationsCache(scope, lists);
  }, [fresh.data]);

  return {
    ...fresh,
    data: fresh.data ?? saved.data,
    /** A load that is under way is dropped, since its answer may be older than this change. */
    updateAccount(account: Connection) {
      fresh.set((last) => {
        const shown = last ?? saved.data;
        return shown && withAccount(shown, account);
      });
    },
  };
}

/** A changed account keeps its place, so that no "Remove" button moves under the finger. */
function withAccount(snapshot: AppSnapshot, account: Connection): AppSnapshot {
  const connections = snapshot.connections.some(({ id }) => id === account.id)
    ? snapshot.connections.map((each) => (each.id === account.id ? account : each))
    : [...snapshot.connections, account];
  const catalog = snapshot.catalog.map((app) =>
    app.connectorId === account.connectorId && app.slug === account.provider
      ? { ...app, connected: isCatalogItemConnected(connections, { ...app, connected: false }) }
      : app,
  );
  return { ...snapshot, catalog, connections };
}
