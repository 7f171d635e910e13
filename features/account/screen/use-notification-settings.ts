import { useRef, useState } from "react";
import { errorText } from "#client/errors/error-text.ts";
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
import { useLoad } from "#ui/hooks/use-load.ts";
import { createQueuedSave, type QueuedSave } from "#ui/saving/queued-save.ts";

export function useNotificationSettings() {
  const { t } = useI18n();
  const stored = useLoad(
    () => getLiveNotificationSettings().catch(() => DEFAULT_LIVE_NOTIFICATION_SETTINGS),
    { when: "once" },
  );
  // People give the permission in the system's settings, and come back from there.
  const permission = useLoad(() => notifications.permission(), { when: "foreground" });
  const [failure, setFailure] = useState<{ error: unknown }>();
  const saver = useRef<QueuedSave<LiveNotificationSettings>>(undefined);
  const settings = stored.data ?? DEFAULT_LIVE_NOTIFICATION_SETTINGS;

  function change(changed: Partial<LiveNotificationSettings>) {
    saver.current ??= createQueuedSave(settings, {
      save,
      onSaved: askForWhatIsMissing,
      onChange: (shown) => stored.set(() => shown),
      onError: (error) => setFailure({ error }),
      equals: isSameRecord,
    });
    setFailure(undefined);
    saver.current.update({ ...settings, ...changed });
  }

  return {
    settings,
    isLoaded: stored.data !== undefined,
    isBlocked: permission.data === "denied",
    error: failure && errorText(failure.error, t("Could not update notifications")),
    change,
  };
}

async function save(settings: LiveNotificationSettings) {
  const apiBase = currentApiBase();
  const token = await loadSessionToken();
  await setLiveNotificationSettings(settings, apiBase, token, selectedSpaceId() ?? "");
}

async function askForWhatIsMissing({ liveConnection }: LiveNotificationSettings) {
  if (liveConnection && !(await canPostPromotedNotifications())) {
    await openPromotedNotificationSettings();
  }
  await registerPushToken();
}
