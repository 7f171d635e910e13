import { router, Stack } from "expo-router";
import { useState } from "react";
import { useI18n } from "#i18n/t.ts";
import type { ModelChoice } from "#shared/models/choices.ts";
import { leaveScreen } from "#ui/frame/leave-screen.ts";
import { NotFoundScreen } from "#ui/frame/not-found-screen.tsx";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { ModelPickerList } from "./model-picker-list.tsx";
import { modelPickerRequest, selectPickerModel } from "./picker-requests.ts";

/** Answers the request of the settings screen that opened it. */
export function SettingsModelPickerScreen() {
  const { t } = useI18n();
  const { requestId = "" } = useRouteParams<{ requestId?: string }>();
  // A pick takes the request out of the registry while the screen is still to be seen.
  const [request] = useState(() => modelPickerRequest(requestId));

  function select({ key }: ModelChoice) {
    const next = selectPickerModel(requestId, key);
    if (next === true) leaveScreen();
    else if (next !== false) router.replace(next);
  }

  if (!request) return <NotFoundScreen reason={t("Could not load model settings")} />;
  return (
    <>
      <Stack.Screen options={{ title: request.title ?? t("Model") }} />
      <ModelPickerList
        choices={request.choices}
        connectChoices={request.connectChoices}
        selectedKey={request.selectedKey}
        onSelect={select}
      />
    </>
  );
}
