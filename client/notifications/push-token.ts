import { notifications } from "#platform/device/notifications.ts";
import { appInfo } from "#platform/runtime/app-info.ts";
import { rpc } from "../api/rpc.ts";
import { mayNotify } from "./live-notifications.ts";

/** Lets the server reach this device. Fails only when the permission can't be read or asked for. */
export async function registerPushToken(): Promise<void> {
  if (!(await mayNotify()) || !appInfo.pushProjectId) return;
  try {
    const token = await notifications.pushToken(appInfo.pushProjectId);
    if (token) await rpc("notifications/registerPush", { token });
  } catch {
    // The next start registers it again.
  }
}

export async function unregisterPushToken(): Promise<void> {
  await rpc("notifications/unregisterPush").catch(() => {});
}
