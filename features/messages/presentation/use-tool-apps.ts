import { useEffect, useMemo, useSyncExternalStore } from "react";
import { rpc } from "#client/api/rpc.ts";
import { isSessionCurrent, subscribeSession } from "#client/session/note-session.ts";
import {
  connectionCatalogScope,
  loadedConnectionCatalog,
  requestConnectionCatalog,
  subscribeConnectionCatalog,
} from "#client/stores/connection-catalog.ts";
import { type ToolApp, toolAppsFromCatalog } from "#shared/tools/tool-calls.ts";
import { useSession } from "#ui/hooks/use-session.ts";

const noApps: readonly ToolApp[] = [];

/** The apps of the space, to name the one that a tool belongs to. They load only when `enabled`. */
export function useToolApps(enabled: boolean): readonly ToolApp[] {
  const session = useSession();
  const { apiBase, sessionGeneration, selectionId } = session;
  const scope = connectionCatalogScope(apiBase, sessionGeneration, selectionId);
  const isSelected = useSyncExternalStore(subscribeSession, () => isSessionCurrent(session));
  const catalog = useSyncExternalStore(subscribeConnectionCatalog, () =>
    loadedConnectionCatalog(scope),
  );

  useEffect(() => {
    // A chat of another space may lie on top. Its apps take the place of these.
    if (!enabled || catalog || !isSelected) return;
    // After a failure, tools go by their own names.
    requestConnectionCatalog(scope, () => rpc("connections/catalog", {})).catch(() => {});
  }, [enabled, catalog, scope, isSelected]);

  return useMemo(() => (catalog ? toolAppsFromCatalog(catalog) : noApps), [catalog]);
}
