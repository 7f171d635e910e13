import { useState } from "react";
import { StyleSheet, View } from "react-native";
import type { ModelRole } from "#contract/models/roles.ts";
import { useI18n } from "#i18n/t.ts";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { usePartsShown } from "#ui/hooks/use-parts-shown.ts";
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

function ModelGroups({ target }: { target: SettingsTarget }) {
  const { t } = useI18n();
  const { load, refresh, flows, disconnecting, disconnect } = useModels(target);
  const [settledRoles, setSettledRoles] = useState<readonly ModelRole[]>([]);
  const shownParts = usePartsShown([
    load.data !== undefined,
    settledRoles.includes("main"),
    settledRoles.includes("approval"),
  ]);
  /** Each role loads its models by itself, and so has to be there before it can be seen. */
  const part = (index: number) => [styles.part, index >= shownParts && styles.arriving];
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
  };
  const settle = (settled: ModelRole) => () => setSettledRoles((last) => [...last, settled]);
  return (
    <>
      <View style={part(0)}>
        {status}
        <ModelRoleSettings
          {...role}
          modelRole="main"
          title={t("Main model")}
          onChanged={() => void refresh()}
          onSettled={settle("main")}
        />
      </View>
      <View style={part(1)}>
        <ModelRoleSettings
          {...role}
          modelRole="approval"
          title={t("Approval model")}
          onSettled={settle("approval")}
        />
      </View>
      {target.scope === "account" ? (
        <View style={part(2)}>
          <ModelProviders
            catalog={catalog}
            credentials={credentials}
            isBusy={disconnecting.isBusy}
            onManage={flows.onManage}
            onAdd={() => flows.addProvider(providers)}
            onDisconnect={(credential) => void disconnect(credential)}
          />
        </View>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  part: { gap: 24 },
  arriving: { display: "none" },
});
