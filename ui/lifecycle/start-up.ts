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
import { loadStoredPreferences } from "#client/stores/stored-preference.ts";
import { bootstrapI18n } from "#i18n/locale.ts";
import { splash } from "#platform/runtime/splash.ts";
import { createStore } from "#shared/state/store.ts";
import { createTurns } from "#shared/state/turns.ts";

const untouched = { isReady: false, areSettingsRead: false };
const progress = createStore(untouched);
const runs = createTurns();
let running: Promise<void> | undefined;

/**
 * True once the screens can be drawn as the user set them up. Then the splash screen goes. What
 * `askAhead` asks of the server leaves before that.
 */
export function useStartUp(askAhead: () => Promise<void>): boolean {
  const { isReady, areSettingsRead } = useSyncExternalStore(progress.subscribe, progress.read);

  useEffect(() => {
    markMobileStartupMounted();
    void startUp(askAhead);
    return forgetStartUp;
  }, [askAhead]);

  useEffect(() => {
    if (isReady && areSettingsRead) splash.hide().then(completeMobileStartup, () => {});
  }, [isReady, areSettingsRead]);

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
  const settings = loadStoredPreferences().map(({ name, loading }) =>
    trackMobileStartup(name, loading),
  );
  const noteSettings = () => note({ areSettingsRead: true });
  Promise.all(settings).then(noteSettings, noteSettings);
  await settled([server, ...settings], trackMobileStartup("language", bootstrapI18n()));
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
