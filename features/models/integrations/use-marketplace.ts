/*
 * Loads the plugin catalogue through `useLoad` and reduces its outcome to a list of entries and
 * one status word. While a retry runs, the status is "loading" even if older data or an error is
 * still held.
 */
import { useState } from "react";
import { rpc } from "#client/api/rpc.ts";
import type { PluginMarketplaceEntry } from "#contract/tools/plugins.ts";
import { useLoad } from "#ui/hooks/use-load.ts";

const none: PluginMarketplaceEntry[] = [];

/** The catalogue of plugins. It is "partial" when the call or one of the registries has failed. */
export function useMarketplace() {
  const { data, error, reload } = useLoad(
    (signal) => rpc("marketplace/catalog", { query: "" }, { signal }),
    { remember: "marketplace" },
  );
  const [isRetrying, setRetrying] = useState(false);

  function status(): "loading" | "partial" | "ready" {
    if (isRetrying || (!data && error === undefined)) return "loading";
    // The error comes first because `data` may be undefined then. Without an error, a single
    // unavailable registry is enough for "partial".
    return error !== undefined || data?.unavailableRegistries.length !== 0 ? "partial" : "ready";
  }

  async function retry() {
    setRetrying(true);
    await reload();
    setRetrying(false);
  }

  return { entries: data?.entries ?? none, status: status(), reload, retry };
}
