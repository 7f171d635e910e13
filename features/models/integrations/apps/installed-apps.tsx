import type { CapabilityInstall } from "#contract/tools/capabilities.ts";
import type { McpServer } from "#contract/tools/mcp-servers.ts";
import { useI18n } from "#i18n/t.ts";
import { hasPluginConnector, mcpServerReady } from "#shared/integrations/installed-plugins.ts";
import { installedPluginParams, type PluginParams } from "#shared/integrations/plugin-params.ts";
import { ConnectorIcon } from "#ui/icons/connector-icon.tsx";
import { SettingsGroup, SettingsSection } from "#ui/settings/settings-group.tsx";
import { SettingsFailure } from "#ui/settings/settings-status.tsx";
import { ListRow, ROW_ICON_SIZE, RowButton } from "../list-row.tsx";
import { openPlugin, PluginRow } from "../plugin-row.tsx";
import type { IntegrationsState } from "./use-integrations.ts";

const sourceKinds = new Map<CapabilityInstall["kind"], string>([
  ["api", "OpenAPI"],
  ["graphql", "GraphQL"],
  ["mcp", "MCP"],
]);

/** What the space has beside the catalogue's apps: plugins, tool servers and custom sources. */
export function InstalledApps({ state }: { state: IntegrationsState }) {
  const { t } = useI18n();
  const { installs = [], servers, marketplace, isBusy, removeSource, retry } = state;
  const plugins = installs.filter((each) => each.kind === "plugin" && hasPluginConnector(each));
  const savedServers = servers.data?.filter(({ installId }) => !installId) ?? [];
  const sources = installs.filter(({ kind }) => sourceKinds.has(kind));
  if (plugins.length + savedServers.length + sources.length === 0 && !servers.error) return null;

  return (
    <SettingsSection label={t("Apps")}>
      {servers.error ? <SettingsFailure message={servers.error} onRetry={retry} /> : null}
      <SettingsGroup accessibilityLabel={t("Apps")}>
        {plugins.map((install) => (
          <ConnectorPluginRow
            key={install.id}
            params={installedPluginParams(install, marketplace.entries)}
            servers={servers.data?.filter(({ installId }) => installId === install.id)}
          />
        ))}
        {savedServers.map((server) => (
          <SavedServerRow key={server.id} server={server} />
        ))}
        {sources.map(({ id, name, kind }) => (
          <ListRow
            key={id}
            leading={<ConnectorIcon name={name} size={ROW_ICON_SIZE} />}
            title={name}
            detail={sourceKinds.get(kind)}
            button={
              <RowButton
                label={isBusy(id) ? t("Removing…") : t("Remove")}
                accessibilityLabel={t("Remove {name}", { name })}
                prominence="destructive"
                disabled={isBusy(id)}
                onPress={() => void removeSource(id)}
              />
            }
          />
        ))}
      </SettingsGroup>
    </SettingsSection>
  );
}

interface ConnectorPluginRowProps {
  params: PluginParams;
  /** Undefined as long as they are not known. */
  servers: McpServer[] | undefined;
}

function ConnectorPluginRow({ params, servers }: ConnectorPluginRowProps) {
  const { t } = useI18n();
  if (!servers) return <PluginRow params={params} />;
  if (servers.some(({ unavailable }) => unavailable)) {
    return <PluginRow params={params} detail={t("Can't connect for now")} />;
  }
  const count = servers.length;
  return (
    <PluginRow
      params={params}
      detail={count === 1 ? t("1 connector") : t("{count} connectors", { count })}
      button={
        servers.every(mcpServerReady) ? null : (
          <RowButton label={t("Sign in")} onPress={() => openPlugin(params)} />
        )
      }
    />
  );
}

export function SavedServerRow({ server }: { server: McpServer }) {
  const { t } = useI18n();
  function status() {
    if (!server.enabled) return t("Disabled");
    if (server.oauthStatus === "reconnect") return t("OAuth expired");
    if (server.oauthStatus === "connected") return t("OAuth connected");
    return server.hasSecret ? t("Credential saved") : t("No auth");
  }
  return (
    <ListRow
      leading={<ConnectorIcon name={server.name} size={ROW_ICON_SIZE} />}
      title={server.name}
      detail={status()}
    />
  );
}
