import { router, useIsFocused } from "expo-router";
import { useEffect, useEffectEvent, useRef } from "react";
import type { ScrollViewInstance } from "react-native";
import { catalogItemKey } from "#shared/integrations/catalog-accounts.ts";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsFailure } from "#ui/settings/settings-status.tsx";
import { openApp } from "./app-tiles.tsx";
import { BrowsingView } from "./browsing-view.tsx";
import { useCatalogueSearch } from "./use-catalogue-search.ts";
import { type IntegrationsState, useIntegrations } from "./use-integrations.ts";

/** The catalogues of apps and plugins, and what the space has of them. */
export function Integrations() {
  const state = useIntegrations();
  const search = useCatalogueSearch();
  const { error } = state;
  useAppParameter(state);

  // The error and a category begin at the top, and what led to them may lie far down in the list.
  const page = useRef<ScrollViewInstance>(null);
  const scrollToTop = () => page.current?.scrollTo({ y: 0, animated: false });
  useEffect(() => {
    if (error !== undefined) scrollToTop();
  }, [error]);

  function setCategory(category: string) {
    search.setCategory(category);
    scrollToTop();
  }

  return (
    <SettingsPage ref={page}>
      <BrowsingView
        state={state}
        search={{ ...search, setCategory }}
        failure={error ? <SettingsFailure message={error} onRetry={state.retry} /> : null}
      />
    </SettingsPage>
  );
}

/** The route's `app` opens that app's screen, once, as soon as there is a catalogue. */
function useAppParameter({ catalog }: IntegrationsState) {
  const { app } = useRouteParams();
  const isListed = useEffectEvent((key: string) =>
    catalog?.some((each) => catalogItemKey(each) === key),
  );
  // Not over a form that is being filled in meanwhile.
  const isReady = useIsFocused() && catalog !== undefined;
  useEffect(() => {
    if (typeof app !== "string" || app === "" || !isReady) return;
    router.setParams({ app: undefined });
    if (isListed(app)) openApp(app);
  }, [app, isReady]);
}
