/*
 * Decides whether a person gets an alert that offers a passkey, shows it and acts on the answer.
 * The checks in isDue go from the device outwards: the authenticator, the server's capabilities,
 * the stored dismissal, the session's dates and last the list of passkeys. A set in the closure
 * stops a second question from the same offer, while a "1" in the secure store carries the answer
 * over to later starts.
 */
import { getAuth, refusal } from "#client/account/auth-request.ts";
import { passwordResetCapabilities } from "#client/account/sign-in.ts";
import { authHeaders } from "#client/api/request-context.ts";
import { errorText } from "#client/errors/error-text.ts";
import { currentApiBase } from "#client/session/server.ts";
import { t } from "#i18n/t.ts";
import { type ShowAlert, showAlert as showSystemAlert } from "#platform/controls/alert.tsx";
import { secureStore } from "#platform/device/secure-store.ts";
import { passkeyOfferDismissedKey, shouldOfferPasskey } from "#shared/account/account-rules.ts";
import { asRecord } from "#shared/net/as-record.ts";
import type { createPasskeyCeremonies } from "./passkey-ceremonies.ts";
import { listPasskeys } from "./passkey-requests.ts";

type Ceremonies = ReturnType<typeof createPasskeyCeremonies>;

/** Asks people with a new account, once, whether they want a passkey. */
export function createPasskeyOffer(
  { hasAuthenticator, passkeysAvailable, addPasskey }: Ceremonies,
  showAlert: ShowAlert = showSystemAlert,
) {
  // An id stays in here after a settled answer and is taken out again when the check failed or the
  // page was no longer shown.
  const handled = new Set<string>();

  async function isDue(userId: string): Promise<boolean> {
    if (!hasAuthenticator()) return false;
    if (!(await passkeysAvailable(await passwordResetCapabilities()))) return false;
    const dismissed = (await secureStore.read(passkeyOfferDismissedKey(userId))) === "1";
    if (dismissed) return false;
    const dates = await sessionDates(userId);
    // The first pass assumes no passkeys, which spares the request for the list when the dates
    // alone rule the offer out. The second pass uses the real count.
    if (!dates || !shouldOfferPasskey({ ...dates, dismissed, passkeyCount: 0 })) return false;
    const { length: passkeyCount } = await listPasskeys();
    return shouldOfferPasskey({ ...dates, dismissed, passkeyCount });
  }

  // The dismissal is written before addPasskey runs, so an attempt that fails or is cancelled does
  // not bring the question back.
  async function answer(userId: string, wantsPasskey: boolean) {
    // If it can't be stored, the question may come back at the next start.
    await secureStore.write(passkeyOfferDismissedKey(userId), "1").catch(() => {});
    if (!wantsPasskey) return;
    await addPasskey().catch((failure: unknown) => {
      showAlert(errorText(failure, t("Could not continue")));
    });
  }

  /** Never fails. What can't be found out now is asked again the next time. */
  return async function offerPasskeyOnce(userId: string, isShown: () => boolean): Promise<void> {
    if (handled.has(userId)) return;
    // Marked before the first await, so two calls in quick succession can't both reach the alert.
    handled.add(userId);
    const due = await isDue(userId).catch(() => undefined);
    if (due === false) return;
    // Undefined means that a check threw, while false is settled and keeps the id in the set.
    // isShown is asked after the waiting, because the page may have changed in the meantime.
    if (due === undefined || !isShown()) {
      handled.delete(userId);
      return;
    }
    showAlert(t("Add a passkey for faster sign-in?"), undefined, [
      { text: t("Not now"), style: "cancel", onPress: () => void answer(userId, false) },
      { text: t("Add passkey"), onPress: () => void answer(userId, true) },
    ]);
  };
}

/** When the account and the session began; nothing when the session is not this person's. */
async function sessionDates(userId: string) {
  const target = { apiBase: currentApiBase(), headers: await authHeaders() };
  const reply = await getAuth(target, "get-session");
  if (!reply.response.ok) throw refusal(reply);
  const body = asRecord(reply.body);
  const { id, createdAt: userCreatedAt } = asRecord(body["user"]);
  const { createdAt: sessionCreatedAt } = asRecord(body["session"]);
  const hasDates = typeof userCreatedAt === "string" && typeof sessionCreatedAt === "string";
  // A missing date also gives undefined. isDue turns that into false, so this offer does not ask
  // again.
  return id === userId && hasDates ? { userCreatedAt, sessionCreatedAt } : undefined;
}
