/*
 * Changes, proves and deletes the signed-in account through the server's auth routes, and brings
 * the device in line with the answers. Requests carry a context captured beforehand, and a refusal
 * throws before the name, the token or the session on the device is touched. A person can sign out
 * or change servers while a request is under way. So what an answer brings is applied only if the
 * session it was asked for still stands.
 */
import type { AccountSecurity } from "#contract/account/security.ts";
import { t } from "#i18n/t.ts";
import { displayName } from "#shared/text/display-names.ts";
import { captureApiRequestContext } from "../api/request-context.ts";
import { duringPasswordChange } from "../api/session-rejection.ts";
import { errorText, sessionSaveErrorText } from "../errors/error-text.ts";
import { resumeLiveNotifications } from "../notifications/live-notifications.ts";
import { registerPushToken, unregisterPushToken } from "../notifications/push-token.ts";
import { renameMe } from "../session/known-me.ts";
import { noteSession } from "../session/note-session.ts";
import { currentApiBase } from "../session/server.ts";
import { currentSessionGeneration, renewSessionTokenIfCurrent } from "../session/session.ts";
import { selectedSpaceId } from "../session/space.ts";
import { checkAccepted, getAuth, postAuth } from "./auth-request.ts";
import { tokenFromAuthResponse } from "./auth-token.ts";
import { forgetSession } from "./sign-out.ts";

/**
 * The password is changed, but the device could not store the session that came with it. It holds
 * until the app ends.
 */
export class PasswordChangedError extends Error {}

export async function updateAccountName(typed: string): Promise<void> {
  const name = typed.trim();
  // Blank names and ones like "?!" give an empty display name and are refused here, before any
  // request. The limit applies after trimming, so 80 characters with spaces around them pass.
  if (name.length > 80 || !displayName(name, "")) throw new Error(t("Could not update name"));
  // Taken before the first await, so that a change of session during the request is noticed and
  // nobody else gets this name.
  const isSameSession = noteSession();
  const reply = await postAuth(await captureApiRequestContext(), "update-user", { name });
  checkAccepted(reply, t("Could not update name"));
  if (isSameSession()) renameMe(name);
}

/** Ends all other sessions. */
export function changePassword(currentPassword: string, newPassword: string): Promise<void> {
  return duringPasswordChange(async () => {
    const context = await captureApiRequestContext();
    const body = { currentPassword, newPassword, revokeOtherSessions: true };
    const reply = await postAuth(context, "change-password", body);
    checkAccepted(reply, t("Could not change password"));
    const token = tokenFromAuthResponse(reply.response, reply.body);
    // Without a token, or once the app has moved to another server, the stored session stays as it
    // is. The promise still resolves, because the password has been changed.
    if (token && currentApiBase() === context.apiBase) {
      await replaceSessionAfterPasswordChange(context.apiBase, context.sessionGeneration, token);
    }
  });
}

async function replaceSessionAfterPasswordChange(
  apiBase: string,
  generation: number,
  token: string,
) {
  // Kept for the end instead of thrown at once, so that live notifications can first go on with
  // the new token.
  let failure: PasswordChangedError | undefined;
  try {
    if (!(await renewSessionTokenIfCurrent(generation, token))) return;
  } catch (error) {
    failure = new PasswordChangedError(sessionSaveErrorText(error), { cause: error });
  }
  const spaceId = selectedSpaceId();
  // The renewal is expected to raise the generation by exactly one: begun at 4, only 5 passes. Any
  // other number means that the session changed again, and this token is no longer the one to use.
  if (spaceId && currentSessionGeneration() === generation + 1) {
    await resumeLiveNotifications(apiBase, token, spaceId).catch(() => {});
  }
  if (failure) throw failure;
}

/** The account may be gone, or not. */
export class DeletionUnansweredError extends Error {}

/**
 * With the password or, where there is none, with the code from the e-mail. False when the session
 * ended before the answer came: the next person may have signed in since.
 */
export async function deleteAccount(password?: string, code?: string): Promise<boolean> {
  const isSameSession = noteSession();
  // Done while the session still exists. If it fails, no deletion is requested; if the deletion
  // fails, the catch below registers the device again.
  await unregisterPushToken();
  try {
    const body = { password, token: code };
    const context = await captureApiRequestContext();
    // Without an answer the server may or may not have deleted the account, so this gets an error
    // of its own. A clear refusal is thrown by checkAccepted instead.
    const reply = await postAuth(context, "delete-user", body).catch((error: unknown) => {
      throw new DeletionUnansweredError(errorText(error), { cause: error });
    });
    checkAccepted(reply, t("Could not delete account"));
  } catch (error) {
    // Who stays signed in goes on getting notifications.
    void registerPushToken().catch(() => {});
    throw error;
  }
  if (!isSameSession()) return false;
  await forgetSession();
  return true;
}

/**
 * For requests where only acceptance counts: the reply is checked and then dropped.
 */
async function postSignedInAuth(path: string, body?: object) {
  checkAccepted(await postAuth(await captureApiRequestContext(), path, body));
}

export const requestAccountDeletionCode = (): Promise<void> =>
  postSignedInAuth("request-account-deletion");

export const requestIdentityCode = (): Promise<void> => postSignedInAuth("request-identity-code");

export const confirmIdentity = (proof: { password: string } | { code: string }): Promise<void> =>
  postSignedInAuth("confirm-identity", proof);

/** How the account can prove itself. */
export async function fetchAccountSecurity(): Promise<AccountSecurity> {
  // The schema is loaded only when someone asks for this, and alongside the request, so that
  // neither waits for the other. The import at the top brings in just a type.
  const [{ response, body }, { accountSecuritySchema, legacyAccountSecurity }] = await Promise.all([
    captureApiRequestContext().then((context) => getAuth(context, "account-security")),
    import("#contract/account/security.ts"),
  ]);
  // Comes before the schema's verdict, since the body of a 404 needn't fit it. A server without
  // this route gets the legacy value.
  if (response.status === 404) return legacyAccountSecurity;
  const security = accountSecuritySchema.safeParse(body);
  if (!response.ok || !security.success) throw new Error(t("Could not load sign-in options"));
  return security.data;
}
