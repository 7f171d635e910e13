import { connectionCatalogScope } from "#client/stores/connection-catalog.ts";
import type { ConnectionCatalogItem } from "#contract/tools/connections.ts";
import { useI18n } from "#i18n/t.ts";
import { catalogItemKey } from "#shared/integrations/catalog-accounts.ts";
import { useSession } from "#ui/hooks/use-session.ts";
import { connectApp } from "../connect-app.ts";
import { useAppSnapshot } from "./use-app-snapshot.ts";
import { useMarkedActions } from "./use-marked-actions.ts";

/** The sign-in that is waited for. Another one, from whichever screen, takes its place. */
let connecting: AbortController | undefined;

/** The apps that can be connected, for the list and for the screen of one app. */
export function useApps() {
  const { t } = useI18n();
  const { apiBase, sessionGeneration, selectionId } = useSession();
  const scopeKey = connectionCatalogScope(apiBase, sessionGeneration, selectionId);
  const snapshot = useAppSnapshot(scopeKey);
  const actions = useMarkedActions();
  const connections = snapshot.data?.connections ?? [];

  /** People sign in in the browser and may be on another screen when that is done. */
  const connect = (app: ConnectionCatalogItem) =>
    actions.run(catalogItemKey(app), t("Could not connect"), async (scope) => {
      connecting?.abort();
      const { signal } = (connecting = new AbortController());
      const result = await connectApp(app, connections, { ...scope, signal }).catch(
        (failure: unknown) => {
          // The person has gone on to another app.
          if (signal.aborted) return undefined;
          throw failure;
        },
      );
      if (result?.status !== "connected") return;
      if (result.row) snapshot.updateAccount(result.row);
      await snapshot.reload();
    });

  return { scopeKey, snapshot, actions, connections, connect };
}
