import { useEffect, useSyncExternalStore } from "react";
import { loadApiBase } from "#client/account/server-change.ts";
import {
  completeMobileStartup,
  markMobileStartupMounted,
  trackMobileStartup,
} from "#client/monitoring/watchdog.ts";
import { resumeLiveNotifications } from "#client/notifications/live-notifications.ts";
import { currentApiBase } from "#client/session/server.ts";
import { loadSessionToken } from "#client/session/session.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import { loadRemoteImagesPreference } from "#client/stores/remote-images.ts";
import { loadResponseStreamingPreference } from "#client/stores/response-streaming.ts";
import { bootstrapI18n } from "#i18n/locale.ts";
import { splash } from "#platform/runtime/splash.ts";
import { createStore } from "#shared/state/store.ts";
import { createTurns } from "#shared/state/turns.ts";
import { loadInboxWidth } from "../split/split-view.ts";
import { loadAppearancePreference } from "../theme/appearance.ts";

const untouched = { isReady: false, appearanceLoaded: false };
const progress = createStore(untouched);
const runs = createTurns();
let running: Promise<void> | undefined;

/**
 * True once the screens can be drawn as the user set them up. Then the splash screen goes. What
 * `askAhead` asks of the server leaves before that.
 */
export function useStartUp(askAhead: () => Promise<void>): boolean {
  const { isReady, appearanceLoaded } = useSyncExternalStore(progress.subscribe, progress.read);

  useEffect(() => {
    markMobileStartupMounted();
    void startUp(askAhead);
    return forgetStartUp;
  }, [askAhead]);

  useEffect(() => {
    if (isReady && appearanceLoaded) splash.hide().then(completeMobileStartup, () => {});
  }, [isReady, appearanceLoaded]);

  return isReady;
}

/** Reads what the user has set up: once for each mount of the layout, or shortly before it. */
export const startUp = (askAhead: () => Promise<void>): Promise<void> =>
  (running ??= loadSettings(askAhead));

/** "Try again" after an error, and a phone that restarts its activity, mount the layout afresh. */
function forgetStartUp() {
  runs.cancel();
  running = undefined;
  progress.set(untouched);
}

async function loadSettings(askAhead: () => Promise<void>) {
  const isCurrent = runs.begin();
  const note = (changed: Partial<typeof untouched>) => {
    if (isCurrent()) progress.set({ ...progress.read(), ...changed });
  };
  const server = trackMobileStartup("server", loadApiBase());
  const appearance = trackMobileStartup("appearance", loadAppearancePreference());
  const noteAppearance = () => note({ appearanceLoaded: true });
  appearance.then(noteAppearance, noteAppearance);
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
  askAhead().catch(() => {}); // the inbox asks again
  // Drawing begins as soon as this is noted, and would hold the requests up.
  await new Promise((resolve) => setTimeout(resolve));
  note({ isReady: true });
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
