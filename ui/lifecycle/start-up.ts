import { useEffect, useState } from "react";
import {
  completeMobileStartup,
  markMobileStartupMounted,
  trackMobileStartup,
} from "#client/monitoring/watchdog.ts";
import { resumeLiveNotifications } from "#client/notifications/live-notifications.ts";
import { loadApiBase } from "#client/session/server-change.ts";
import { currentApiBase } from "#client/session/server.ts";
import { loadSessionToken } from "#client/session/session.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import { loadRemoteImagesPreference } from "#client/stores/remote-images.ts";
import { loadResponseStreamingPreference } from "#client/stores/response-streaming.ts";
import { bootstrapI18n } from "#i18n/locale.ts";
import { splash } from "#platform/runtime/splash.ts";
import { loadAppearancePreference } from "../theme/appearance.ts";
import { loadInboxWidth } from "../split/split-view.ts";

/** True once the screens can be drawn as the user set them up. Then the splash screen goes. */
export function useStartUp(): boolean {
  const [isReady, setReady] = useState(false);
  const [appearanceLoaded, setAppearanceLoaded] = useState(false);

  useEffect(() => {
    void startUp(() => setAppearanceLoaded(true)).then(() => setReady(true));
  }, []);

  useEffect(() => {
    if (isReady && appearanceLoaded) splash.hide().then(completeMobileStartup, () => {});
  }, [isReady, appearanceLoaded]);

  return isReady;
}

async function startUp(onAppearance: () => void): Promise<void> {
  markMobileStartupMounted();
  const server = trackMobileStartup("server", loadApiBase());
  const appearance = trackMobileStartup("appearance", loadAppearancePreference());
  appearance.then(onAppearance, onAppearance);
  await settled(
    [
      server,
      appearance,
      trackMobileStartup("streaming", loadResponseStreamingPreference()),
      trackMobileStartup("images", loadRemoteImagesPreference()),
      trackMobileStartup("inbox", loadInboxWidth()),
    ],
    trackMobileStartup("language", bootstrapI18n()),
  );
  resumeNotifications().catch(() => {});
}

/**
 * One failure in the group ends the wait for the rest of it: the app then starts without them. The
 * language is waited for in any case, since every text depends on it.
 */
export async function settled(group: Promise<unknown>[], language: Promise<unknown>) {
  await Promise.allSettled([Promise.all(group), language]);
}

async function resumeNotifications() {
  const token = await loadSessionToken();
  await resumeLiveNotifications(currentApiBase(), token, selectedSpaceId() ?? "");
}
