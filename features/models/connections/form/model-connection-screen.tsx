/*
 * Finds the request named by the route, makes one editor for it and draws the form from the
 * editor's state. Each state change renders anew and derives the view again. While there is no
 * view, the page shows loading or a failure with a retry; after that the provider decides which
 * form appears.
 */
import { Stack, useFocusEffect, useIsFocused } from "expo-router";
import { useState, useSyncExternalStore } from "react";
import { useI18n } from "#i18n/t.ts";
import { keyboardDismissMode } from "#platform/input/keyboard.tsx";
import { useRefusedText } from "#platform/input/use-back-action.ts";
import { isCompatibleProvider } from "#shared/models/connection-form.ts";
import { NotFoundScreen } from "#ui/frame/not-found-screen.tsx";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsFailure, SettingsLoading } from "#ui/settings/settings-status.tsx";
import { type ConnectionEditor, createConnectionEditor } from "../editor/connection-editor.ts";
import { modelConnectionRequest } from "../editor/connection-requests.ts";
import { connectionView } from "../editor/connection-state.ts";
import { ProviderForm } from "./provider-form.tsx";
import { ServerForm, ServerSaveBar } from "./server-form.tsx";

/** Connects a model provider, or edits one connection. */
export function ModelConnection() {
  const { t } = useI18n();
  const { requestId = "" } = useRouteParams<{ requestId?: string }>();
  // The opener may close the request while this screen is still at work.
  const [editor] = useState(() => {
    const request = modelConnectionRequest(requestId);
    return request && createConnectionEditor(request);
  });
  if (!editor) return <NotFoundScreen reason={t("Could not load model settings")} />;
  // A component of its own, because its hooks need an editor and can't be called conditionally.
  return <ConnectionForm editor={editor} />;
}

function ConnectionForm({ editor }: { editor: ConnectionEditor }) {
  const { t } = useI18n();
  // The function is passed as it is: an inline wrapper would be new on each render and make the
  // focus effect run again.
  useFocusEffect(editor.enter);
  const state = useSyncExternalStore(editor.subscribe, editor.read);
  // Derived after the read, not used as the snapshot: it is a new object on each call, which
  // `useSyncExternalStore` would take for an endless change.
  const view = connectionView(state);
  useRefusedText(useIsFocused() && state.isReturned);

  // This also happens after a load that succeeded, if the catalogue has no entry for the provider.
  // Then there may be no error, and the general message stands in.
  if (!view) {
    const message = state.feedback.error ?? t("Could not load model settings");
    return (
      <SettingsPage>
        {state.isLoading ? (
          <SettingsLoading />
        ) : (
          <SettingsFailure message={message} onRetry={() => void editor.load()} />
        )}
      </SettingsPage>
    );
  }
  const isServer = isCompatibleProvider(view.provider);
  const Form = isServer ? ServerForm : ProviderForm;
  return (
    <SettingsPage
      keyboardDismissMode={keyboardDismissMode}
      bar={isServer ? <ServerSaveBar view={view} editor={editor} /> : null}
    >
      <Stack.Screen options={{ title: view.displayName || t("Model") }} />
      <Form view={view} editor={editor} />
    </SettingsPage>
  );
}
