import { openWebAddress } from "#client/consent/open-web-address.ts";
import { t } from "#i18n/t.ts";
import { providerNameOf } from "#shared/models/catalog.ts";
import {
  cancelModelOAuthAttempt,
  finishModelOAuthAttempt,
  type ModelOAuthAttempts,
} from "#shared/models/oauth.ts";
import { clampCatalogThinkingLevel } from "#shared/models/thinking-levels.ts";
import { NO_FEEDBACK } from "./connection-state.ts";
import type { ConnectionStore } from "./connection-store.ts";
import { waitForModelOAuth } from "./wait-for-model-oauth.ts";

/**
 * Connects a provider with the person's account there. The server runs the sign-in; the app opens
 * the provider's page, passes on a code and waits. An attempt that was cancelled ends without a word.
 */
export function createProviderSignIn(store: ConnectionStore) {
  const { call, change } = store;
  const attempts: ModelOAuthAttempts = { current: null };
  /** The attempt whose code is on its way or was taken. */
  let submitted: AbortController | undefined;

  const showButton = () => change({ signIn: null, isSigningIn: false, pastedCode: "" });

  /** A login that the server doesn't hear of again expires there. */
  const cancelLogin = (loginId: string) =>
    void call("models/cancelOAuth", { loginId }).catch(() => {});

  function cancelSignIn(): void {
    const { signIn } = store.read();
    cancelModelOAuthAttempt(attempts, showButton);
    if (signIn) cancelLogin(signIn.loginId);
  }

  function giveUp(attempt: AbortController, failure: unknown, fallback: string) {
    if (attempt.signal.aborted) return;
    cancelSignIn();
    store.fail("connection", failure, fallback);
  }

  async function finish(loginId: string, attempt: AbortController) {
    const { signal } = attempt;
    await waitForModelOAuth(loginId, signal, call);
    const { id: credentialId } = await call("models/finishOAuth", { loginId }, { signal });
    if (signal.aborted) return;
    change({ credentialId, signIn: null });
    const modelId = store.view()?.selected.id ?? "";
    await store.finishConnecting("connection", () => !signal.aborted, { modelId, credentialId });
    finishModelOAuthAttempt(attempts, attempt, showButton);
  }

  async function startSubscriptionSignIn(): Promise<void> {
    const view = store.view();
    if (!view || view.isBusy) return;
    const { selected, form, credentialId } = view;
    const attempt = new AbortController();
    attempts.current = attempt;
    change({ feedback: NO_FEEDBACK, isSigningIn: true });
    try {
      // This call has no signal: only its answer names the login that a cancellation has to end.
      const signIn = await call("models/beginOAuth", {
        provider: selected.provider,
        modelId: selected.id,
        thinkingLevel: clampCatalogThinkingLevel(form.thinkingLevel, selected.thinkingLevels),
        ...store.placement,
        label: providerNameOf(selected),
        credentialId,
        codePage: true,
      });
      if (attempt.signal.aborted) {
        cancelLogin(signIn.loginId);
        return;
      }
      change({ signIn });
      await openWebAddress(signIn.verificationUri);
      if (signIn.mode !== "auth-url") await finish(signIn.loginId, attempt);
    } catch (failure) {
      giveUp(attempt, failure, t("Could not start sign-in"));
    }
  }

  async function submitOAuthCode(): Promise<void> {
    const { signIn, pastedCode } = store.read();
    const attempt = attempts.current;
    const code = pastedCode.trim();
    if (signIn?.mode !== "auth-url" || !attempt || attempt === submitted || code === "") return;
    const { loginId } = signIn;
    const fallback = t("Could not finish sign-in");
    submitted = attempt;
    change({ pastedCode: "", feedback: NO_FEEDBACK });
    try {
      await call("models/submitOAuthCode", { loginId, code }, { signal: attempt.signal });
    } catch (failure) {
      if (attempt.signal.aborted) return;
      // The card stays, so that the code can be mended and submitted again.
      submitted = undefined;
      change({ pastedCode: code });
      store.fail("connection", failure, fallback);
      return;
    }
    try {
      await finish(loginId, attempt);
    } catch (failure) {
      // The card is gone when only what should follow the stored login has failed.
      if (!store.read().signIn && !attempt.signal.aborted) cancelLogin(loginId);
      giveUp(attempt, failure, fallback);
    }
  }

  return {
    startSubscriptionSignIn,
    submitOAuthCode,
    cancelSignIn,
    setPastedCode: (pastedCode: string) => change({ pastedCode }),
    reopenSignInPage: (address: string) =>
      openWebAddress(address).catch((failure: unknown) =>
        store.fail("connection", failure, t("Could not start sign-in")),
      ),
  };
}
