import { secureStore } from "#platform/device/secure-store.ts";

export const ACTIVITY_MODE_KEY = "velmorix.activity-mode";

/** Whether the inbox shows what the bots are doing. Never fails. */
export async function loadActivityMode(): Promise<boolean> {
  return (await secureStore.read(ACTIVITY_MODE_KEY).catch(() => null)) === "1";
}

/** Never fails: a choice that can't be stored holds until the app ends. */
export async function saveActivityMode(isOn: boolean): Promise<void> {
  const saving = isOn
    ? secureStore.write(ACTIVITY_MODE_KEY, "1")
    : secureStore.remove(ACTIVITY_MODE_KEY);
  await saving.catch(() => {});
}
