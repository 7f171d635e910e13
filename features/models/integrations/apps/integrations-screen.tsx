import { router, useLocalSearchParams } from "expo-router";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import type { ScrollViewInstance } from "react-native";
import { catalogItemKey } from "#shared/integrations/catalog-accounts.ts";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsFailure } from "#ui/settings/settings-status.tsx";
import { GitImportForm } from "../fields.tsx";
import { openPlugin } from "../plugin-row.tsx";
import type { CustomKind } from "./add-custom-menu.tsx";
import { AppDetail } from "./app-detail.tsx";
import { BackLink } from "./back-link.tsx";
import { BrowsingView } from "./browsing-view.tsx";
import { SourceForm } from "./source-form.tsx";
import { type IntegrationsState, useIntegrations } from "./use-integrations.ts";
import { useSearch } from "./use-search.ts";

/** Shows one of three views: the catalogues, one app's detail, or a form to add something. */
export function Integrations() {
  const state = useIntegrations();
  const search = useSearch();
  const [adding, setAdding] = useState<CustomKind>();
  const [repository, setRepository] = useState("");
  const { openApp, error } = state;
  useAppParameter(state, adding !== undefined);

  // The error and each view begin at the top, and what led to them may lie far down in the list.
  const page = useRef<ScrollViewInstance>(null);
  const scrollToTop = () => page.current?.scrollTo({ y: 0, animated: false });
  const isDetailOpen = openApp !== undefined;
  useEffect(() => {
    if (error !== undefined || isDetailOpen) scrollToTop();
  }, [error, isDetailOpen]);

  function setCategory(category: string) {
    search.setCategory(category);
    scrollToTop();
  }

  const closeAdding = () => setAdding(undefined);
  const failure = error ? <SettingsFailure message={error} onRetry={state.retry} /> : null;

  return (
    <SettingsPage ref={page}>
      {openApp ? (
        <>
          {failure}
          <AppDetail key={catalogItemKey(openApp)} app={openApp} state={state} />
        </>
      ) : adding ? (
        <>
          <BackLink onPress={closeAdding} />
          {adding === "github" ? (
            <GitImportForm address={repository} onChange={setRepository} onPreview={openPlugin} />
          ) : (
            <SourceForm
              kind={adding}
              onCancel={closeAdding}
              onAdded={() => {
                setAdding((now) => (now === adding ? undefined : now));
                void state.refresh();
              }}
            />
          )}
        </>
      ) : (
        <BrowsingView
          state={state}
          search={{ ...search, setCategory }}
          failure={failure}
          onAddCustom={setAdding}
        />
      )}
    </SettingsPage>
  );
}

/** The route's `app` opens that app's detail, once, as soon as there is a catalogue. */
function useAppParameter({ catalog, openDetail }: IntegrationsState, isAdding: boolean) {
  const { app } = useLocalSearchParams();
  const open = useEffectEvent((name: string) => {
    if (!isAdding) openDetail(name); // it would take the place of a form that is being filled in
  });
  const isLoaded = catalog !== undefined;
  useEffect(() => {
    if (typeof app !== "string" || app === "" || !isLoaded) return;
    open(app);
    router.setParams({ app: undefined });
  }, [app, isLoaded]);
}
