import { passwordResetCapabilities } from "#client/account/sign-in.ts";
import { dateLocaleForUi } from "#i18n/locale.ts";
import { useI18n } from "#i18n/t.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { hasSettled, type Load, useLoad } from "#ui/hooks/use-load.ts";
import { confirmDestructive } from "#ui/settings/confirm-destructive.ts";
import { MenuRow } from "#ui/settings/menu-rows.tsx";
import { SettingsGroup, SettingsSection } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { SettingsError } from "#ui/settings/settings-status.tsx";
import { deletePasskey, listPasskeys, type PasskeyEntry } from "#ui/sign-in/passkey-requests.ts";
import { addPasskey, passkeysAvailable } from "#ui/sign-in/passkeys.ts";

type Passkeys = Load<PasskeyEntry[] | null>;

/** Null unless both the server and the device have passkeys. */
export function usePasskeys(): Passkeys {
  const { t } = useI18n();
  return useLoad(
    async (_, last) => {
      const isSupported = last ? true : await canHavePasskeys().catch(() => false);
      return isSupported ? listPasskeys() : null;
    },
    { fallback: t("Could not continue"), remember: "passkeys" },
  );
}

const canHavePasskeys = async () => passkeysAvailable(await passwordResetCapabilities());

export function PasskeysGroup({ passkeys }: { passkeys: Passkeys }) {
  const { t, locale } = useI18n();
  const fallback = t("Could not continue");
  const { isBusy, error, run } = useAction();

  const passkeyAction = (change: () => Promise<unknown>) =>
    run(() => change().then(passkeys.reload), { fallback });

  async function remove(id: string, name: string) {
    if (await confirmDestructive({ title: t("Delete {name}?", { name }), action: t("Delete") })) {
      await passkeyAction(() => deletePasskey(id));
    }
  }

  if (passkeys.data === null || !hasSettled(passkeys)) return null;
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
