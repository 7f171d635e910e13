import { useDeferredValue, useState } from "react";
import { CONNECTION_CATALOG_PAGE_SIZE } from "#shared/tools/connectors.ts";

const PLUGIN_PAGE_SIZE = 20;

const firstPages = { appCount: CONNECTION_CATALOG_PAGE_SIZE, pluginCount: PLUGIN_PAGE_SIZE };

export type SearchState = ReturnType<typeof useSearch>;

/** What is searched for on the integrations screen, and how many of the results are shown. */
export function useSearch() {
  const [typed, setTyped] = useState({ text: "", category: "", ...firstPages });
  return {
    typed,
    /** The lists follow the field a moment later, so that rendering them never delays a key. */
    shown: useDeferredValue(typed),
    setText: (text: string) => setTyped((last) => ({ ...last, ...firstPages, text })),
    setCategory: (category: string) =>
      setTyped((last) => ({ ...last, category, pluginCount: PLUGIN_PAGE_SIZE })),
    showMoreApps: () =>
      setTyped((last) => ({ ...last, appCount: last.appCount + firstPages.appCount })),
    showMorePlugins: () =>
      setTyped((last) => ({ ...last, pluginCount: last.pluginCount + PLUGIN_PAGE_SIZE })),
  };
}
