/*
 * Shows the notification switches and the ways into the system's own notification screens. The
 * switches read from and write to `useNotificationSettings`, which stores the changes, while the
 * links run through a separate action. Both kinds of failure share one error line at the bottom.
 */
import {
  hasLiveUpdateSettings,
  openLiveNotificationSettings,
  openPromotedNotificationSettings,
} from "#client/notifications/live-notifications.ts";
import { useI18n } from "#i18n/t.ts";
import type { LiveNotificationSettings } from "#platform/runtime/native-modules.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { SettingsGroup, SettingsSection } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { SettingsError } from "#ui/settings/settings-status.tsx";
import { SettingsSwitch } from "#ui/settings/settings-switch.tsx";
import { useNotificationSettings } from "./use-notification-settings.ts";

export function NotificationsGroup() {
  const { t } = useI18n();
  const { settings, isLoaded, isBlocked, error, change } = useNotificationSettings();
  // When both have failed, the error from saving is shown and this one stays hidden until that is
  // cleared.
  const opening = useAction();

  // Passes on only the field that was switched; the hook merges it into the rest. The switch is
  // locked until the stored settings have been read or the read has failed, so nobody acts on the
  // defaults shown before that.
  const toggle = (field: keyof LiveNotificationSettings, label: string, detail?: string) => (
    <SettingsSwitch
      label={label}
      detail={detail}
      value={settings[field]}
      disabled={!isLoaded}
      onChange={(isOn) => change({ [field]: isOn })}
    />
  );
  const link = (open: () => Promise<void>, title: string, detail?: string) => (
    <SettingsRow title={title} detail={detail} chevron onPress={() => void opening.run(open)} />
  );

  // When notifications are blocked, a row saying so comes first. It opens the same system screen
  // as the last row.
  return (
    <SettingsSection>
      <SettingsGroup label={t("Notifications")}>
        {isBlocked
          ? link(
              openLiveNotificationSettings,
              t("Notifications"),
              t("Android blocked notifications."),
            )
          : null}
        {toggle("liveConnection", t("Live working status"))}
        {toggle("messages", t("Agent messages"), t("Replies and completed work"))}
        {toggle("scheduledTasks", t("Scheduled tasks"))}
        {toggle("needsAttention", t("Needs attention"), t("Questions, approvals, takeover"))}
        {hasLiveUpdateSettings()
          ? link(openPromotedNotificationSettings, t("Live update settings"))
          : null}
        {link(openLiveNotificationSettings, t("Notification settings"))}
      </SettingsGroup>
      <SettingsError text={error ?? opening.error} />
    </SettingsSection>
  );
}
