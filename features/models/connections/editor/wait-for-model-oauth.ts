/*
 * Waits for a sign-in to complete by handing the shared waiter a request for this login, with one
 * signal that aborts both the request and the wait.
 */
import { rpc } from "#client/api/rpc.ts";
import { waitForModelOAuthCompletion } from "#shared/models/oauth.ts";
import type { SettingsRpc } from "#ui/settings/settings-target.ts";

export const waitForModelOAuth = (loginId: string, signal?: AbortSignal, call: SettingsRpc = rpc) =>
  waitForModelOAuthCompletion(() => call("models/completeOAuth", { loginId }, { signal }), {
    signal,
  });
