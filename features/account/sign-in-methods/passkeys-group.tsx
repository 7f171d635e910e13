import { passwordResetCapabilities } from "#client/session/sign-in.ts";
import { dateLocaleForUi } from "#i18n/locale.ts";
import { useI18n } from "#i18n/t.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { confirmDestructive } from "#ui/settings/confirm-destructive.ts";
import { MenuRow } from "#ui/settings/menu-rows.tsx";
import { SettingsGroup, SettingsSection } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { SettingsError } from "#ui/settings/settings-status.tsx";
import { deletePasskey, listPasskeys } from "#ui/sign-in/passkey-requests.ts";
import { addPasskey, passkeysAvailable } from "#ui/sign-in/passkeys.ts";

/** Renders nothing unless both the server and the device have passkeys. */
export function PasskeysGroup() {
  const { t, locale } = useI18n();
  const fallback = t("Could not continue");
  const support = useLoad(async () => passkeysAvailable(await passwordResetCapabilities()), {
    when: "once",
  });
  const passkeys = useLoad(listPasskeys, { enabled: support.data === true, fallback });
  const { isBusy, error, run } = useAction();

  const passkeyAction = (change: () => Promise<unknown>) =>
    run(() => change().then(passkeys.reload), { fallback });

  async function remove(id: string, name: string) {
    if (await confirmDestructive({ title: t("Delete {name}?", { name }), action: t("Delete") })) {
      await passkeyAction(() => deletePasskey(id));
    }
  }

  if (passkeys.data === undefined && passkeys.error === undefined) return null;
  return (
    <SettingsSection>
      <SettingsGroup label={t("Passkeys")}>
        {passkeys.data?.map(({ id, name, createdAt }) => (
          <MenuRow
            key={id}
            title={name ?? t("Passkey")}
            detail={formatDay(createdAt, dateLocaleForUi(locale))}
            dimmed={isBusy}
            actions={[
              {
                title: t("Delete"),
                attributes: { destructive: true, disabled: isBusy },
                onPress: () => void remove(id, name ?? t("Passkey")),
              },
            ]}
          />
        ))}
        <SettingsRow
          title={t("Add passkey")}
          disabled={isBusy}
          dimmed={isBusy}
          onPress={() => void passkeyAction(addPasskey)}
        />
        {passkeys.error ? (
          <SettingsRow title={t("Retry")} onPress={() => void passkeys.reload()} />
        ) : null}
      </SettingsGroup>
      <SettingsError text={passkeys.error} />
      <SettingsError text={error} />
    </SettingsSection>
  );
}

function formatDay(text: string, locale: string): string | undefined {
  const date = new Date(text);
  if (Number.isNaN(date.getTime())) return undefined;
  return new Intl.DateTimeFormat(locale, { dateStyle: "medium" }).format(date);
}
