import { useSyncExternalStore } from "react";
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
import { registerSessionDiskCache } from "#client/session/session.ts";
import { connectionCatalogScope } from "#client/stores/connection-catalog.ts";
import type { Connection } from "#contract/tools/connections.ts";
import { useI18n } from "#i18n/t.ts";
import { isCatalogItemConnected } from "#shared/integrations/catalog-accounts.ts";
import { createStore } from "#shared/state/store.ts";
import { createTurns } from "#shared/state/turns.ts";
import { useLoad } from "#ui/hooks/use-load.ts";

export interface AppSnapshot extends SavedIntegrations {
  scope: IntegrationsScope;
}

/** The list and the screens of its apps share it, so that what one changes stands in all. */
const latest = createStore<{ scopeKey: string; snapshot: AppSnapshot } | undefined>(undefined);
registerSessionDiskCache(() => latest.set(undefined));

const changes = createTurns();

function keep(scopeKey: string, snapshot: AppSnapshot) {
  latest.set({ scopeKey, snapshot });
  const { scope, ...lists } = snapshot;
  if (isIntegrationsScopeCurrent(scope)) writeIntegrationsCache(scope, lists);
}

async function loadSaved(): Promise<AppSnapshot | undefined> {
  const scope = (await persistedIntegrationsCacheScope()) ?? (await integrationsCacheScope());
  const lists = readIntegrationsCache(scope);
  return lists ? { scope, ...lists } : undefined;
}

/** An answer may be older than a change that was made meanwhile, and is then asked for again. */
async function loadFresh(signal: AbortSignal): Promise<AppSnapshot> {
  const isUnchanged = changes.note();
  const scope = await integrationsCacheScope();
  const catalog = await rpc("connections/catalog", {}, { signal });
  const connections = await rpc("connections/list", {}, { signal });
  return isUnchanged() ? { scope, catalog, connections } : loadFresh(signal);
}

/** The apps and the person's accounts at them: the saved copy at once, then the server's. */
export function useAppSnapshot(scopeKey: string) {
  const { t } = useI18n();
  const shared = useSyncExternalStore(latest.subscribe, latest.read);
  const fresh = shared?.scopeKey === scopeKey ? shared.snapshot : undefined;
  const saved = useLoad(loadSaved, { key: scopeKey, when: "once" });
  const { error, reload, retry } = useLoad(
    async (signal) => {
      const snapshot = await loadFresh(signal);
      if (!signal.aborted) keep(scopeKey, snapshot);
    },
    { key: scopeKey, fallback: t("Could not load integrations") },
  );

  return {
    data: fresh ?? saved.data,
    /** Whether the data comes from the server, and not from an earlier session's saved copy. */
    isFresh: fresh !== undefined,
    error,
    reload,
    retry,
    updateAccount(account: Connection) {
      // The person has gone on to another space, whose apps the screens show.
      if (scopeKey !== connectionCatalogScope()) return;
      changes.cancel();
      const now = latest.read();
      const shown = now?.scopeKey === scopeKey ? now.snapshot : saved.data;
      if (shown) keep(scopeKey, withAccount(shown, account));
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
