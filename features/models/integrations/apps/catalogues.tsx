import type { ConnectionCatalogItem } from "#contract/tools/connections.ts";
import type { PluginMarketplaceEntry } from "#contract/tools/plugins.ts";
import { useI18n } from "#i18n/t.ts";
import { catalogItemKey, isCatalogItemConnected } from "#shared/integrations/catalog-accounts.ts";
import { pluginParams } from "#shared/integrations/plugin-params.ts";
import {
  buildFeaturedConnectorTiles,
  EMPTY_PLUGIN_CATALOG_MESSAGE,
} from "#shared/tools/connectors.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { SettingsSection } from "#ui/settings/settings-group.tsx";
import { SettingsEmpty, SettingsFailure } from "#ui/settings/settings-status.tsx";
import { GroupHeading } from "../group-heading.tsx";
import { RowButton } from "../list-row.tsx";
import { PluginRow } from "../plugin-row.tsx";
import { Spinner } from "../spinner.tsx";
import { AppTile, MissingAppTile, PlaceholderTiles } from "./app-tiles.tsx";
import { type Found, isSearching, type Shelves } from "./browse.ts";
import { TileGrid } from "./tile-grid.tsx";
import type { SearchState } from "./use-catalogue-search.ts";
import type { IntegrationsState } from "./use-integrations.ts";

const PLUGINS_IN_SECTION = 4;

interface CatalogueProps extends Pick<SearchState, "shown"> {
  state: IntegrationsState;
  shelves: Shelves;
  found: Found;
  onShowMore: () => void;
}

function appTile(
  { state, shelves }: Pick<CatalogueProps, "state" | "shelves">,
  app: ConnectionCatalogItem,
  name = app.name,
) {
  const key = catalogItemKey(app);
  return (
    <AppTile
      key={key}
      app={app}
      name={name}
      plugin={shelves.pluginForApp.get(key)}
      isConnected={isCatalogItemConnected(state.connections, app)}
      isBusy={state.isBusy(key)}
      onConnect={state.connect}
    />
  );
}

export function AppCatalogue(props: CatalogueProps) {
  const { state, found, shown, onShowMore } = props;
  const { t } = useI18n();
  if (!state.catalog) return state.error ? null : <PlaceholderTiles />;
  if (state.catalog.length === 0) {
    return <SettingsEmpty icon="apps-outline" text={t(EMPTY_PLUGIN_CATALOG_MESSAGE)} />;
  }
  if (shown.category) return null;

  const featured = isSearching(shown) ? [] : buildFeaturedConnectorTiles(state.catalog);
  return (
    <>
      <TileGrid>
        {[
          ...featured.map(({ id, item, label }) =>
            item ? appTile(props, item, label) : <MissingAppTile key={id} name={label} />,
          ),
          ...found.apps.slice(0, shown.appCount).map((app) => appTile(props, app)),
        ]}
      </TileGrid>
      {found.apps.length > shown.appCount && <ShowMore onPress={onShowMore} />}
    </>
  );
}

export function PluginCatalogue(props: CatalogueProps & { onViewAll: (category: string) => void }) {
  const { state, shelves, found, shown, onShowMore, onViewAll } = props;
  const { t } = useI18n();
  const { status } = state.marketplace;
  if (!state.catalog && !state.error) return null; // the apps would push them away
  if (status === "loading") return state.catalog ? <Spinner /> : null;

  const pluginRow = (entry: PluginMarketplaceEntry) => (
    <PluginRow
      key={entry.id}
      params={pluginParams(entry)}
      isAdded={state.installs?.some(
        ({ kind, source }) => kind === "plugin" && source === entry.installedSource,
      )}
    />
  );

  return (
    <>
      {status === "partial" && (
        <SettingsFailure message={t("Some plugins could not be loaded.")} onRetry={state.retry} />
      )}
      {isSearching(shown) ? (
        <>
          <TileGrid>
            {shown.category ? found.apps.map((app) => appTile(props, app)) : null}
            {found.plugins.slice(0, shown.pluginCount).map(pluginRow)}
          </TileGrid>
          {found.plugins.length > shown.pluginCount && <ShowMore onPress={onShowMore} />}
        </>
      ) : (
        shelves.sections.map(({ key, plugins }) => (
          <SettingsSection key={key}>
            <GroupHeading title={shelves.categoryLabel(key)}>
              {plugins.length > PLUGINS_IN_SECTION && (
                <RowButton label={t("View all")} onPress={() => onViewAll(key)} />
              )}
            </GroupHeading>
            <TileGrid>{plugins.slice(0, PLUGINS_IN_SECTION).map(pluginRow)}</TileGrid>
          </SettingsSection>
        ))
      )}
    </>
  );
}

function ShowMore({ onPress }: { onPress: () => void }) {
  const { t } = useI18n();
  return (
    <NativeActionButton label={t("Show more")} prominence="secondary" fill onPress={onPress} />
  );
}
