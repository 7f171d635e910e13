/*
 * Puts the account settings together from what `useAccount` loads. The rows are built as four
 * parts in a fixed order, and only the first `shownParts` of them are rendered, so the page grows
 * from the top and rows already shown don't move down. Loaded data flows down into the groups as
 * props, while the two actions made here carry the busy state and errors of signing out and of the
 * security changes.
 */
import { useRouter } from "expo-router";
import { Fragment } from "react";
import { signOut } from "#client/account/sign-out.ts";
import { useI18n } from "#i18n/t.ts";
import { hasNotificationSettings } from "#platform/device/notifications.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { replaceWithSignIn } from "#ui/frame/sign-in-routes.ts";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { SettingsGroup, SettingsSection } from "#ui/settings/settings-group.tsx";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { SettingsError, SettingsLoading } from "#ui/settings/settings-status.tsx";
import { AccountDeletion } from "../profile/account-deletion.tsx";
import { NameRow } from "../profile/name-row.tsx";
import { PasskeysGroup } from "../sign-in-methods/passkeys-group.tsx";
import { SignInMethodsGroup } from "../sign-in-methods/sign-in-methods-group.tsx";
import { AboutApp } from "./about-app.tsx";
import { AdvancedGroup, AppearanceSection, LanguageGroup } from "./display-groups.tsx";
import { LinksGroup } from "./links-group.tsx";
import { NotificationsGroup } from "./notifications-group.tsx";
import { ModelUsageGroup, UsageRow } from "./usage-rows.tsx";
import { useAccount } from "./use-account.ts";

/** Where the settings begin. With the parameter `focus=usage` the usage stands first, by model. */
export function Account() {
  const { t } = useI18n();
  const { focus } = useRouteParams();
  const isUsageFirst = focus === "usage";
  const account = useAccount({ isUsageFirst });
  const { me, hasUsage, usage, security } = account;
  // Two actions, because their failures show in different places. Either one locks the screen.
  const securityAction = useAction();
  const leaving = useAction();
  // While either action runs, the sign-in methods, the links, "Sign out" and the account deletion
  // are all told so. This keeps someone from signing out in the middle of a security change, or
  // the other way round.
  const isBusy = securityAction.isBusy || leaving.isBusy;

  // Leads to the sign-in screen only when `signOut` resolves to a truthy value. A falsy one leaves
  // the screen as it is without an error, and a rejection shows up under the button through
  // `leaving.error`.
  const leave = () =>
    leaving.run(
      async () => {
        // Also without the focus: no screen of this session may stay open.
        if (await signOut()) replaceWithSignIn();
      },
      { fallback: t("Could not sign out") },
    );

  // The usage isn't requested before `me.data` is there. A failure of `me` therefore has to end
  // the loading state too, since no usage error would ever follow to do it.
  const usageRow = hasUsage ? (
    <UsageRow summary={usage.data} isLoading={!(me.error ?? usage.error)} />
  ) : null;
  // As many as `useAccount` counts. Each waits for what decides about its own rows.
  const parts = [
    <Fragment key="account">
      {isUsageFirst ? <SettingsGroup>{usageRow}</SettingsGroup> : null}
      {isUsageFirst ? <ModelUsageGroup summary={usage.data} /> : null}
      <SettingsGroup>
        <NameRow me={me} />
        {isUsageFirst ? null : usageRow}
      </SettingsGroup>
    </Fragment>,
    <Fragment key="sign-in and looks">
      <SignInMethodsGroup security={security} action={securityAction} isBusy={isBusy} />
      <PasskeysGroup passkeys={account.passkeys} />
      <AppearanceSection />
      <LanguageGroup />
      {hasNotificationSettings ? <NotificationsGroup /> : null}
    </Fragment>,
    <Fragment key="links">
      <LinksGroup
        approvals={account.approvals}
        hasWallet={Boolean(me.data?.paymentWalletProvider)}
        disabled={isBusy}
      />
      <AdvancedGroup />
      <SettingsSection>
        <NativeActionButton
          label={t("Sign out")}
          prominence="secondary"
          fill
          disabled={isBusy}
          busy={leaving.isBusy}
          onPress={() => void leave()}
        />
        <SettingsError text={leaving.error} />
      </SettingsSection>
    </Fragment>,
    <Fragment key="end">
      <ArchivedGroup count={account.archivedCount} />
      <AboutApp />
      <AccountDeletion security={security} action={securityAction} isBusy={isBusy} />
    </Fragment>,
  ];
  // With `shownParts` at 1, the name and usage stand above the loading sign; at 4 the sign is
  // gone. Its key changes with the number, so it mounts afresh each time a part is added.
  return (
    <SettingsPage>
      {parts.slice(0, account.shownParts)}
      {account.shownParts < parts.length ? <SettingsLoading key={account.shownParts} /> : null}
    </SettingsPage>
  );
}

/**
 * `useAccount` also gives 0 while the counts are still unknown, so the row stays away until there
 * is something to open.
 */
function ArchivedGroup({ count }: { count: number }) {
  const { t } = useI18n();
  const router = useRouter();
  if (count === 0) return null;
  return (
    <SettingsGroup>
      <SettingsRow
        title={t("Archived")}
        value={String(count)}
        chevron
        onPress={() => router.navigate("/archived-bots")}
      />
    </SettingsGroup>
  );
}
