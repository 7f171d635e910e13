import { configureClientBuild } from "#client/api/client-build.ts";
import {
  ANDROID_APK_URL,
  buildIdAt,
  CLIENT_BUILD_HEADER,
  formatClientBuild,
} from "#contract/account/client-build.ts";
import { t } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { openAddress } from "#platform/device/links.ts";
import { appState } from "#platform/runtime/app-state.ts";
import { appUpdates } from "#platform/runtime/updates.ts";

export const FOREGROUND_UPDATE_CHECK_MS = 900_000;

/** Null when the app can't tell how old its code is. */
export function mobileClientBuild(): string | null {
  const { isEnabled, createdAt } = appUpdates;
  const isKnown = isEnabled && createdAt && !Number.isNaN(createdAt.getTime());
  return isKnown ? buildIdAt(createdAt) : null;
}

export function clientBuildHeaders(): Record<string, string> {
  const build = mobileClientBuild();
  return build ? { [CLIENT_BUILD_HEADER]: formatClientBuild("mobile", build) } : {};
}

/** Before the first request. */
export const installClientUpdates = (): void =>
  configureClientBuild({ headers: clientBuildHeaders, onUpdateRequired: noteClientUpdateRequired });

let isAsking = false;

/** Several calls that are refused together lead to one question. */
export function noteClientUpdateRequired(): void {
  if (isAsking) return;
  isAsking = true;
  const update = () => void applyRequiredUpdate().finally(() => (isAsking = false));
  showAlert(t("Update required"), undefined, [{ text: t("Update"), onPress: update }], {
    cancelable: false,
    // Android takes the alert away with its activity. The next refused call asks again.
    onDismiss: () => (isAsking = false),
  });
}

/** Never fails: the next refused call asks again. */
export async function applyRequiredUpdate(): Promise<void> {
  try {
    if (await fetchUpdate()) {
      await appUpdates.reload();
      return;
    }
  } catch {
    // The whole app can still be installed anew.
  }
  await openAddress(ANDROID_APK_URL).catch(() => {});
}

async function fetchUpdate(): Promise<boolean> {
  if (!appUpdates.isEnabled || !(await appUpdates.check())) return false;
  await appUpdates.fetch();
  return true;
}

/** What is fetched here runs from the next start on. Returns what ends the watch. */
export function watchForegroundUpdates(now: () => number = Date.now): () => void {
  if (!appUpdates.isEnabled) return () => {};
  let lastCheck = now();
  let wasInBackground = false;
  return appState.onChange((state) => {
    if (state === "background") wasInBackground = true;
    if (state !== "active" || !wasInBackground) return;
    wasInBackground = false;
    if (now() - lastCheck < FOREGROUND_UPDATE_CHECK_MS) return;
    lastCheck = now();
    fetchUpdate().catch(() => {});
  });
}
