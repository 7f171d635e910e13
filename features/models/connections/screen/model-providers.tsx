import type { ModelCatalogEntry } from "#contract/models/catalog.ts";
import { connectionDisplayName } from "#contract/models/connection-names.ts";
import type { ModelCredential } from "#contract/models/connections.ts";
import { useI18n } from "#i18n/t.ts";
import { isSameProvider } from "#shared/models/catalog.ts";
import { AddRow } from "#ui/settings/add-row.tsx";
import { MenuRow } from "#ui/settings/menu-rows.tsx";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { confirmDisconnect } from "../confirm-disconnect.ts";

interface ModelProvidersProps {
  catalog: readonly ModelCatalogEntry[];
  credentials: readonly ModelCredential[];
  /** While a connection is being removed. */
  isBusy: boolean;
  onManage: (credential: ModelCredential) => void;
  onAdd: () => void;
  onDisconnect: (credential: ModelCredential) => void;
}

function rowOf(credential: ModelCredential, catalog: readonly ModelCatalogEntry[]) {
  const entry = catalog.find(({ provider }) => isSameProvider(provider, credential.provider));
  const providerName = entry?.providerName ?? credential.provider;
  const name = connectionDisplayName(credential, providerName);
  const saysProvider = name.toLowerCase().startsWith(providerName.toLowerCase());
  return { credential, name, detail: saysProvider ? undefined : providerName };
}

export function ModelProviders(props: ModelProvidersProps) {
  const { catalog, credentials, isBusy, onManage, onAdd, onDisconnect } = props;
  const { t } = useI18n();
  const rows = credentials
    .map((credential) => rowOf(credential, catalog))
    .toSorted((one, other) => one.name.localeCompare(other.name));

  async function askToDisconnect(credential: ModelCredential, name: string) {
    if (await confirmDisconnect(name)) onDisconnect(credential);
  }

  return (
    <SettingsGroup label={t("Providers")}>
      {rows.map(({ credential, name, detail }) => (
        <MenuRow
          key={credential.id}
          title={name}
          detail={detail}
          chevron
          dimmed={isBusy}
          onPress={() => onManage(credential)}
          actions={[
            {
              title: credential.authKind === "oauth" ? t("Sign in again") : t("Replace API key"),
              onPress: () => onManage(credential),
            },
            {
              title: t("Disconnect"),
              attributes: { destructive: true, disabled: isBusy },
              onPress: () => void askToDisconnect(credential, name),
            },
          ]}
        />
      ))}
      <AddRow title={t("Add provider")} onPress={onAdd} />
    </SettingsGroup>
  );
}
