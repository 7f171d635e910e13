import { fetchMobileJson } from "../api/fetch-json.ts";
import { type AuthTarget, postAuth } from "./auth-request.ts";

/**
 * Ends the notifications to this device, and the session. The server may be one that the app has left
 * already, so this is no `rpc`, which speaks for the session of now. Never fails.
 */
export async function sayGoodbye(target: AuthTarget): Promise<void> {
  const unregister = {
    method: "POST",
    headers: { "content-type": "application/json", origin: "tovela://", ...target.headers },
    body: JSON.stringify({ json: {} }),
  };
  const path = "rpc/notifications/unregisterPush";
  await fetchMobileJson(`${target.apiBase}/${path}`, unregister, null).catch(() => {});
  await postAuth(target, "sign-out").catch(() => {});
}
