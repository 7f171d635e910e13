import { type ReactNode, useState } from "react";
import { StyleSheet, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { usePageShown } from "#ui/hooks/use-page-shown.ts";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsStatus } from "#ui/settings/settings-status.tsx";
import {
  querySpace,
  settingsKey,
  type SettingsTarget,
  settingsTarget,
} from "#ui/settings/settings-target.ts";
import { allProviders, unconnectedProviders } from "../providers.ts";
import { ModelRoleSettings } from "../roles/model-role-settings.tsx";
import { ModelProviders } from "./model-providers.tsx";
import { useModels } from "./use-models.ts";

/** The models of the two roles, for the account or for one space, and the account's providers. */
export function Models() {
  const target = settingsTarget(useRouteParams()["spaceId"]);
  return (
    <SettingsPage>
      <ModelGroups key={settingsKey(target)} target={target} />
    </SettingsPage>
  );
}

/** Each loads its models by itself. */
const ROLES = 2;

function ModelGroups({ target }: { target: SettingsTarget }) {
  const { t } = useI18n();
  const { load, refresh, flows, disconnecting, disconnect } = useModels(target);
  const [settledRoles, setSettledRoles] = useState(0);
  const status = <SettingsStatus load={load} action={disconnecting} />;
  if (!load.data) return status;

  const { owner, catalog, credentials } = load.data;
  const providers = allProviders(catalog);
  const role = {
    ...flows,
    userId: owner.userId,
    spaceId: querySpace(target) ?? owner.spaceId,
    scope: target.scope,
    credentials,
    providers: unconnectedProviders(providers, credentials),
    defaultLabel: t("Choose a model"),
    onSettled: () => setSettledRoles((count) => count + 1),
  };
  return (
    <ShownTogether hasArrived={settledRoles >= ROLES}>
      {status}
      <ModelRoleSettings
        {...role}
        modelRole="main"
        title={t("Main model")}
        onChanged={() => void refresh()}
      />
      <ModelRoleSettings {...role} modelRole="approval" title={t("Approval model")} />
      {target.scope === "account" ? (
        <ModelProviders
          catalog={catalog}
          credentials={credentials}
          isBusy={disconnecting.isBusy}
          onManage={flows.onManage}
          onAdd={() => flows.addProvider(providers)}
          onDisconnect={(credential) => void disconnect(credential)}
        />
      ) : null}
    </ShownTogether>
  );
}

function ShownTogether({ hasArrived, children }: { hasArrived: boolean; children: ReactNode }) {
  const isShown = usePageShown(hasArrived);
  return <View style={[styles.groups, !isShown && styles.arriving]}>{children}</View>;
}

const styles = StyleSheet.create({
  groups: { gap: 24 },
  arriving: { opacity: 0 },
});
