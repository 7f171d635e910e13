import { useState } from "react";
import { FlatList, StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { rpc } from "#client/api/rpc.ts";
import { useI18n } from "#i18n/t.ts";
import { keyboardDismissMode } from "#platform/input/keyboard.tsx";
import { HeaderSearch } from "#ui/forms/header-search.tsx";
import { openInOwnSpace } from "#ui/frame/open-in-own-space.ts";
import { READABLE_COLUMN_WIDTH, useSideInsets } from "#ui/frame/side-insets.ts";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { RowBoundary } from "#ui/overlays/row-boundary.tsx";
import { CenteredNotice, CenteredSpinner } from "../artifacts/centered-notice.tsx";
import { ArtifactRow } from "./artifact-row.tsx";
import { BotChips } from "./bot-chips.tsx";
import { type ArtifactList, useArtifactList } from "./use-artifact-list.ts";

/** The files of the selected space. */
export function ArtifactsScreen() {
  const { t } = useI18n();
  const params = useRouteParams();
  const { bottom } = useSafeAreaInsets();
  const [botId, setBotId] = useState([params["botId"]].flat()[0] || undefined);
  const [query, setQuery] = useState("");
  const { data: bots = [] } = useLoad((signal) => rpc("bots/list", {}, { signal }));
  const list = useArtifactList(botId, query);
  const hasRows = (list.rows?.length ?? 0) > 0;
  return (
    <View style={[styles.fill, useSideInsets()]}>
      <View style={styles.column}>
        <HeaderSearch placeholder={t("Search artifacts…")} onChange={setQuery} />
        <BotChips bots={bots} chosen={botId} onChoose={setBotId} />
      </View>
      <FlatList
        // Another bot's list begins at its top.
        key={botId}
        data={list.rows ?? []}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <RowBoundary record={item} notice={t("Could not load this artifact.")}>
            <ArtifactRow
              item={item}
              bot={botId ? undefined : bots.find(({ id }) => id === item.botId)}
              onPress={() =>
                openInOwnSpace({ pathname: "/artifact", params: { artifactId: item.id } })
              }
              onLongPress={() => list.remove(item)}
            />
          </RowBoundary>
        )}
        ListEmptyComponent={<NoRows list={list} />}
        ListFooterComponent={
          hasRows && list.more === "loading" ? <CenteredSpinner label={t("Loading…")} /> : undefined
        }
        onEndReached={hasRows ? list.loadMore : undefined}
        onEndReachedThreshold={0.4}
        refreshing={list.isRefreshing}
        onRefresh={list.refresh}
        keyboardDismissMode={keyboardDismissMode}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={[styles.column, styles.rows, { paddingBottom: bottom + 16 }]}
      />
    </View>
  );
}

function NoRows({ list }: { list: ArtifactList }) {
  const { t } = useI18n();
  if (list.loadError) return <CenteredNotice text={list.loadError} onRetry={list.retry} />;
  if (list.looksFurther && list.more === "failed") {
    return <CenteredNotice text={t("Could not load artifacts.")} onRetry={list.loadMore} />;
  }
  if (!list.rows || list.looksFurther) return <CenteredSpinner label={t("Loading…")} />;
  return (
    <CenteredNotice text={list.isSearch ? t("No matching artifacts") : t("No artifacts yet")} />
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  column: { width: "100%", maxWidth: READABLE_COLUMN_WIDTH, alignSelf: "center" },
  rows: { flexGrow: 1 },
});
