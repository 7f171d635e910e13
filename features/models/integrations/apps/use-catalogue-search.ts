import { useState } from "react";
import { CONNECTION_CATALOG_PAGE_SIZE } from "#shared/tools/connectors.ts";

const PLUGIN_PAGE_SIZE = 20;

const firstPages = { appCount: CONNECTION_CATALOG_PAGE_SIZE, pluginCount: PLUGIN_PAGE_SIZE };

export type SearchState = ReturnType<typeof useCatalogueSearch>;

/** What is searched for on the integrations screen, and how many of the results are shown. */
export function useCatalogueSearch() {
  const [shown, setShown] = useState({ text: "", category: "", ...firstPages });
  return {
    shown,
    setText: (text: string) => setShown((last) => ({ ...last, ...firstPages, text })),
    setCategory: (category: string) =>
      setShown((last) => ({ ...last, category, pluginCount: PLUGIN_PAGE_SIZE })),
    showMoreApps: () =>
      setShown((last) => ({ ...last, appCount: last.appCount + firstPages.appCount })),
    showMorePlugins: () =>
      setShown((last) => ({ ...last, pluginCount: last.pluginCount + PLUGIN_PAGE_SIZE })),
  };
}
