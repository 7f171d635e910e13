import { useState } from "react";
import type { BotSecretMetadata } from "#contract/tools/secrets.ts";
import { useI18n } from "#i18n/t.ts";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { AddRow } from "#ui/settings/add-row.tsx";
import { MenuRow, type MenuRowAction } from "#ui/settings/menu-rows.tsx";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsStatus } from "#ui/settings/settings-status.tsx";
import { settingsTarget } from "#ui/settings/settings-target.ts";
import {
  credentialDetail,
  readableCredential,
  type ReadableCredential,
} from "./credential-kinds.ts";
import { VaultCredentialSheet } from "./credential-sheet.tsx";
import { RevealedSecret } from "./revealed-secret.tsx";
import { useVault } from "./use-vault.ts";

/** The credentials that bots may use, of the account or of one space. */
export function Vault() {
  const { t } = useI18n();
  const { spaceId } = useRouteParams();
  const vault = useVault(settingsTarget(spaceId));
  const { credentials, action, revealed } = vault;
  const { isBusy } = action;
  const [sheet, setSheet] = useState<"add" | ReadableCredential | null>(null);

  function actionsOf(credential: BotSecretMetadata): MenuRowAction[] {
    const { name } = credential;
    const readable = readableCredential(credential);
    const attributes = { disabled: isBusy };
    const remove = {
      title: t("Remove"),
      attributes: { ...attributes, destructive: true },
      onPress: () => void vault.remove(name),
    };
    if (!readable) return [remove];
    return [
      { title: t("Show"), attributes, onPress: () => void vault.reveal(name) },
      { title: t("Replace value"), attributes, onPress: () => setSheet(readable) },
      remove,
    ];
  }

  return (
    <SettingsPage>
      <SettingsStatus load={credentials} action={action} />
      {credentials.data ? (
        <SettingsGroup>
          {credentials.data.map((credential) => (
            <MenuRow
              key={credential.name}
              title={credential.name}
              detail={credentialDetail(credential, t)}
              dimmed={isBusy}
              actions={actionsOf(credential)}
            />
          ))}
          <AddRow
            title={t("Add credential")}
            disabled={isBusy}
            dimmed={isBusy}
            onPress={() => setSheet("add")}
          />
        </SettingsGroup>
      ) : null}
      {sheet !== null ? (
        <VaultCredentialSheet
          replacing={sheet === "add" ? null : sheet}
          onSave={vault.save}
          onClose={() => setSheet(null)}
        />
      ) : null}
      {vault.identityDialog}
      {revealed ? <RevealedSecret {...revealed} onClose={vault.hide} /> : null}
    </SettingsPage>
  );
}
