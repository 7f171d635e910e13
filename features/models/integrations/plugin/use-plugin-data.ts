import { rpc } from "#client/api/rpc.ts";
import { chatRpc } from "#client/chats/chat-rpc.ts";
import { loadLastBotId } from "#client/stores/last-bot.ts";
import type { CapabilityInstall } from "#contract/tools/capabilities.ts";
import { PluginPreviewSchema } from "#contract/tools/plugins.ts";
import { useI18n } from "#i18n/t.ts";
import { managedAppFor } from "#shared/integrations/browsable-plugins.ts";
import { isCatalogItemConnected } from "#shared/integrations/catalog-accounts.ts";
import { installedPluginParts } from "#shared/integrations/installed-plugins.ts";
import {
  gitImportParams,
  type PluginParams,
  pluginSite,
} from "#shared/integrations/plugin-params.ts";
import { showAddress, showHiddenCharacters } from "#shared/text/hidden-characters.ts";
import { spaceOfChat } from "#ui/frame/open-chat.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { useMarketplace } from "../use-marketplace.ts";

async function loadSurroundings(withApps: boolean, signal: AbortSignal) {
  const [installs, servers, botId, catalog, connections] = await Promise.all([
    rpc("capabilities/list", {}, { signal }),
    rpc("mcp/servers/list", {}, { signal }),
    loadLastBotId(),
    withApps ? rpc("connections/catalog", {}, { signal }) : [],
    withApps ? rpc("connections/list", {}, { signal }) : [],
  ]);
  const assignments = botId
    ? await chatRpc(spaceOfChat(botId), "mcp/assignments/list", { botId }, { signal }).catch(
        () => [],
      )
    : [];
  return { installs, servers, botId, catalog, connections, assignments };
}

/** Undefined for an install of another version of the server, which may record something else. */
const recordedPlugin = (install: CapabilityInstall | undefined) =>
  PluginPreviewSchema.safeParse(install?.config).data;

export type PluginData = ReturnType<typeof usePluginData>;

/** A plugin as it is installed, or else as its preview shows it. */
export function usePluginData(params: PluginParams) {
  const { t } = useI18n();
  const { entries, status } = useMarketplace();
  const { source, installedSource, managedConnectorId, managedSlug } = params;
  const asksForApp = Boolean(managedConnectorId) && Boolean(managedSlug);

  // A sign-in at a server ends in the browser, so the return from there loads again.
  const load = useLoad((signal) => loadSurroundings(asksForApp, signal), {
    when: "foreground",
    fallback: t("Could not load plugin"),
  });
  const { installs, servers = [], catalog, connections = [], assignments = [] } = load.data ?? {};
  const installFrom = (from: string | undefined) =>
    installs?.find((each) => each.kind === "plugin" && each.source === from);

  const previewLoad = useLoad(
    (signal) => rpc("capabilities/pluginPreview", { source }, { signal }),
    {
      key: source,
      enabled: installs !== undefined && !recordedPlugin(installFrom(installedSource)),
      fallback: t("Could not preview plugin"),
    },
  );
  // A pasted address may be recorded under another spelling, which only the preview knows.
  const install = installFrom(installedSource) ?? installFrom(previewLoad.data?.installedSource);
  const preview = previewLoad.error === undefined ? previewLoad.data : undefined;
  const plugin = recordedPlugin(install) ?? preview;

  const parts = install ? installedPluginParts(install.config) : [];

  // A link from anywhere can lead here with any parameters. They only name the source: what is shown
  // and connected comes from there, or from its entry in the catalogue.
  const address = install?.source ?? source;
  const entry = entries.find((each) => [each.source, each.installedSource].includes(address));
  const app = entry && managedAppFor(entry, catalog ?? []);
  const isManaged = asksForApp && (app !== undefined || status === "loading");
  const name =
    app?.name ??
    entry?.displayName ??
    install?.name ??
    plugin?.name ??
    gitImportParams(showAddress(address)).name;

  return {
    name: showHiddenCharacters(name),
    description: plugin?.description || entry?.description,
    logo: app?.logo ?? entry?.logo,
    site: entry && pluginSite(entry),
    source: address,
    load,
    previewError: plugin ? undefined : previewLoad.error,
    retryPreview: previewLoad.retry,
    isPreviewing: installs !== undefined && !plugin && !previewLoad.error,
    install,
    preview,
    plugin,
    parts,
    servers: parts.includes("connector")
      ? servers.filter(({ installId }) => installId === install?.id)
      : [],
    /** The header's button then adds and removes the skills, and not the connector. */
    isSkillsMode: params.skillsOnly === "1" || (!isManaged && plugin?.mcpServers.length === 0),
    /** Whether the plugin stands for an app of the catalogue, which is connected in its place. */
    isManaged,
    app,
    connections,
    isAppConnected: app !== undefined && isCatalogItemConnected(connections, app),
    /** The bot that was open last; empty for none. */
    botId: load.data?.botId ?? "",
    assignedServerIds: assignments.map(({ serverId }) => serverId),
  };
}
