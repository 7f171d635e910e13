import { type Href, router } from "expo-router";
import type { ModelCredential } from "#contract/models/connections.ts";
import { t } from "#i18n/t.ts";
import type { SettingsTarget } from "#ui/settings/settings-target.ts";
import {
  closeModelConnection,
  type ModelConnectionRequest,
  openModelConnection,
} from "./editor/connection-requests.ts";
import {
  closeModelPicker,
  type ModelPickerRequest,
  openModelPicker,
} from "./picker/picker-requests.ts";
import { connectChoice, type ProviderEntry, providerOfChoice } from "./providers.ts";

export type ModelFlows = ReturnType<typeof createModelFlows>;

/** The ways from the Models screen to the picker and to a connection. It holds one request of each. */
export function createModelFlows(target: SettingsTarget) {
  let pickerId = "";
  let connectionId = "";
  let isOnlyPicking = false;

  function pickerRoute(request: ModelPickerRequest): Href {
    closeModelPicker(pickerId);
    pickerId = openModelPicker(request);
    isOnlyPicking = false;
    return { pathname: "/model-picker", params: { requestId: pickerId } };
  }

  function connectionRoute(request: ModelConnectionRequest): Href {
    closeModelConnection(connectionId);
    connectionId = openModelConnection({ ...request, target });
    isOnlyPicking = false;
    return { pathname: "/model-connection", params: { requestId: connectionId } };
  }

  function openPicker(request: ModelPickerRequest): void {
    router.navigate(pickerRoute(request));
    isOnlyPicking = true;
  }

  const connectRoute = (
    { id, baseUrl }: ProviderEntry,
    more?: Pick<ModelConnectionRequest, "makeDefault" | "onConnected">,
  ): Href => connectionRoute({ provider: id, baseUrl, credentialId: null, ...more });

  return {
    pickerRoute,
    openPicker,
    connectRoute,
    onManage: ({ provider, id }: ModelCredential): void =>
      router.navigate(connectionRoute({ provider, credentialId: id })),
    addProvider(providers: readonly ProviderEntry[]): void {
      openPicker({
        title: t("Add provider"),
        selectedKey: "",
        choices: providers.map(connectChoice),
        onSelect: () => {},
        continueTo(choice) {
          const provider = providerOfChoice(providers, choice);
          return provider && connectRoute(provider);
        },
      });
    },
    /** Asked once on each return. The picker alone changes no connection, so nothing needs loading. */
    takeReturnFromPicker(): boolean {
      const was = isOnlyPicking;
      isOnlyPicking = false;
      return was;
    },
    close(): void {
      closeModelPicker(pickerId);
      closeModelConnection(connectionId);
    },
  };
}
