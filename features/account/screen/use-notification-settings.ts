/*
 * Loads, changes and saves the notification settings, and follows the system's permission for
 * them. The values live in a queued save, which the load fills once and `change` updates. After a
 * save, the missing system permission and the push token are seen to. Failures of saving end up in
 * the action's error.
 */
import {
  canPostPromotedNotifications,
  DEFAULT_LIVE_NOTIFICATION_SETTINGS,
  getLiveNotificationSettings,
  openPromotedNotificationSettings,
  setLiveNotificationSettings,
} from "#client/notifications/live-notifications.ts";
import { registerPushToken } from "#client/notifications/push-token.ts";
import { currentApiBase } from "#client/session/server.ts";
import { loadSessionToken } from "#client/session/session.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import { useI18n } from "#i18n/t.ts";
import { notifications } from "#platform/device/notifications.ts";
import type { LiveNotificationSettings } from "#platform/runtime/native-modules.ts";
import { isSameRecord } from "#ui/hooks/keep.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { hasSettled, useLoad } from "#ui/hooks/use-load.ts";
import { useQueuedSave } from "#ui/saving/use-queued-save.ts";

export function useNotificationSettings() {
  const { t } = useI18n();
  const { error, setError, tell } = useAction();
  const settings = useQueuedSave("notifications", DEFAULT_LIVE_NOTIFICATION_SETTINGS, {
    save,
    onSaved: askForWhatIsMissing,
    onError: (failure) => tell(failure, { fallback: t("Could not update notifications") }),
    equals: isSameRecord,
  });
  const stored = useLoad(
    async () => {
      const takeSettings = settings.expectLoaded();
      takeSettings(await getLiveNotificationSettings());
      // The settings themselves have gone to the queued save; the load only has to tell that it is
      // done.
      return true;
    },
    { when: "once" },
  );
  // People give the permission in the system's settings, and come back from there.
  const permission = useLoad(() => notifications.permission(), { when: "foreground" });

  return {
    settings: settings.value,
    isLoaded: hasSettled(stored),
    isBlocked: permission.data === "denied",
    error,
    // Clears the earlier error and merges over the current value, so `{ messages: false }` leaves
    // the other switches as they are.
    change(changed: Partial<LiveNotificationSettings>) {
      setError(undefined);
      settings.update({ ...settings.value, ...changed });
    },
  };
}

/**
 * Server, token and space are looked up at each save, not when the hook renders, so a save that
 * waited in the queue uses what holds when it runs.
 */
async function save(settings: LiveNotificationSettings) {
  const apiBase = currentApiBase();
  const token = await loadSessionToken();
  await setLiveNotificationSettings(settings, apiBase, token, selectedSpaceId() ?? "");
}

/**
 * The system screen is opened only if the live connection is on and promoted notifications can't
 * be posted. The token is registered in either case, but not if one of the earlier steps throws.
 */
async function askForWhatIsMissing({ liveConnection }: LiveNotificationSettings) {
  if (liveConnection && !(await canPostPromotedNotifications())) {
    await openPromotedNotificationSettings();
  }
  await registerPushToken();
}
