import { rpc } from "#client/api/rpc.ts";
import { useI18n } from "#i18n/t.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { useMarketplace } from "../use-marketplace.ts";
import { useApps } from "./use-apps.ts";

export type IntegrationsState = ReturnType<typeof useIntegrations>;

/** What the integrations screen lists, and what can be done there. */
export function useIntegrations() {
  const { t } = useI18n();
  const { scopeKey: key, snapshot, actions, connections, connect } = useApps();
  const servers = useLoad((signal) => rpc("mcp/servers/list", {}, { signal }), {
    key,
    fallback: t("Could not load MCP servers"),
  });
  const installs = useLoad((signal) => rpc("capabilities/list", {}, { signal }), { key });
  const marketplace = useMarketplace();

  const removeSource = (id: string) =>
    actions.run(id, t("Could not remove source"), async ({ place }) => {
      await rpc("capabilities/remove", { id }, await place());
      installs.set((list) => list?.filter((install) => install.id !== id));
    });

  return {
    /** Undefined until the saved copy or the server's answer is there. */
    catalog: snapshot.data?.catalog,
    connections,
    servers,
    installs: installs.data,
    marketplace,
    error: actions.error ?? snapshot.error,
    isBusy: actions.isBusy,
    retry() {
      actions.clearError();
      for (const list of [snapshot, servers, installs]) list.retry();
      if (marketplace.status === "partial") void marketplace.retry();
    },
    connect,
    removeSource,
  };
}
