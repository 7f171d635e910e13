import { useRouter } from "expo-router";
import { fetchAccountSecurity } from "#client/account/account.ts";
import { useI18n } from "#i18n/t.ts";
import { hasBrowserSession } from "#platform/device/browser-session.ts";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { continueWithSso } from "#ui/sign-in/single-sign-on.ts";
import type { SecurityProps } from "./security-props.ts";

export function SignInMethodsGroup({ security, action, isBusy }: SecurityProps) {
  const { t } = useI18n();
  const router = useRouter();
  if (!security.data) return null;
  const { sso, ssoLinked, hasPassword, passwordChangeEnabled } = security.data;

  async function link() {
    if (!(await continueWithSso("link"))) return;
    const linked = await fetchAccountSecurity();
    security.set(() => linked);
  }

  return (
    <SettingsGroup>
      {sso && !ssoLinked ? (
        <SettingsRow
          title={t("Link SSO")}
          detail={
            hasBrowserSession
              ? null
              : t("To continue with {name}, use the app on your phone.", { name: sso.name })
          }
          chevron={hasBrowserSession}
          disabled={isBusy || !hasBrowserSession}
          dimmed={isBusy}
          onPress={() => void action.run(link, { fallback: t("Could not continue") })}
        />
      ) : null}
      {hasPassword && passwordChangeEnabled !== false ? (
        <SettingsRow
          title={t("Change password")}
          chevron
          onPress={() => router.navigate("/change-password")}
        />
      ) : null}
    </SettingsGroup>
  );
}
