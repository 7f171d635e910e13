/*
 * Joins the paged store of artifacts to React. The store is made anew for each bot, read through
 * an external-store subscription and refreshed when the screen gains focus. The query is applied
 * here to the loaded rows, and an effect asks for page after page while none of them match.
 * Removal runs from the confirmation through removeArtifact to the local pages.
 */
import { useFocusEffect } from "expo-router";
import { useCallback, useEffect, useMemo, useState, useSyncExternalStore } from "react";
import { useI18n } from "#i18n/t.ts";
import { useInSpace } from "#ui/hooks/leaving.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import {
  confirmArtifactRemoval,
  type ListedArtifact,
  matchesArtifactQuery,
  removeArtifact,
} from "./artifact-library.ts";
import { createArtifactPages } from "./artifact-pages.ts";

/** The rows of one bot, or of all, that match the query. */
export function useArtifactList(botId: string | undefined, query: string) {
  const { t } = useI18n();
  const action = useAction();
  const [isRefreshing, setRefreshing] = useState(false);
  const pages = useMemo(() => createArtifactPages(botId), [botId]);
  const { items, cursor, loadError, more } = useSyncExternalStore(pages.subscribe, pages.read);
  const isInSpace = useInSpace();
  useFocusEffect(
    useCallback(() => {
      if (isInSpace) void pages.refresh();
    }, [pages, isInSpace]),
  );

  const isSearch = query.trim() !== "";
  // Stays without rows until the first items are there, which also keeps `looksFurther` false
  // until then.
  const rows =
    items && (isSearch ? items.filter((row) => matchesArtifactQuery(row, query)) : items);
  // The server can't search, so pages are fetched until one has a match.
  const looksFurther = rows?.length === 0 && cursor !== null;
  useEffect(() => pages.forgetFailure(), [pages, query]);
  useEffect(() => {
    // The body doesn't read `cursor`, but as a dependency it runs the effect again when a page
    // without a match leaves the other values unchanged.
    if (looksFurther && more === "idle") void pages.loadMore();
  }, [pages, looksFurther, more, cursor]);

  async function remove({ id, name, versionCount }: ListedArtifact) {
    if (!(await confirmArtifactRemoval(name, versionCount))) return;
    await removeArtifact(id);
    // Reached only when removeArtifact didn't throw, so a failed removal leaves the row in the
    // list.
    pages.remove(id);
  }

  return {
    rows,
    isSearch,
    looksFurther,
    loadError,
    more,
    isRefreshing,
    refresh() {
      setRefreshing(true);
      void pages.refresh().then(() => setRefreshing(false));
    },
    retry: () => void pages.refresh(),
    loadMore: () => void pages.loadMore(),
    remove: (row: ListedArtifact) =>
      void action.run(() => remove(row), { alert: t("Could not delete this artifact") }),
  };
}

export type ArtifactList = ReturnType<typeof useArtifactList>;
