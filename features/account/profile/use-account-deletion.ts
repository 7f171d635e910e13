import { useState } from "react";
import {
  deleteAccount,
  fetchAccountSecurity,
  requestAccountDeletionCode,
} from "#client/account/account.ts";
import { useI18n } from "#i18n/t.ts";
import { noteAccountDeleted, replaceWithSignIn, signUpRoute } from "#ui/frame/sign-in-routes.ts";
import { continueWithOwnSso } from "../sign-in-methods/own-sso.ts";
import type { SecurityProps } from "../sign-in-methods/security-props.ts";

interface DeletionForm {
  /** The password or the code, as typed. */
  input: string;
  isCodeSent: boolean;
  hasFreshSignOn: boolean;
}

/** An account proves itself with its password; one without, by single sign-on or a mailed code. */
export function useAccountDeletion({ security, action, isBusy }: SecurityProps) {
  const { t } = useI18n();
  /** Undefined while the form is closed. */
  const [form, setForm] = useState<DeletionForm>();
  const hasPassword = security.data?.hasPassword ?? false;
  const code = (form?.isCodeSent && form.input.trim()) || undefined;
  const hasProof = hasPassword ? Boolean(form?.input) : form?.hasFreshSignOn || code !== undefined;

  const edit = (changed: Partial<DeletionForm>) =>
    setForm((last) => last && { ...last, ...changed });
  const securityAction = (work: (hasFocus: () => boolean) => Promise<void>) =>
    action.run(work, { fallback: t("Could not continue") });

  async function readSecurity() {
    const answer = await fetchAccountSecurity();
    security.set(() => answer);
    return answer;
  }

  async function deleteWithProof() {
    if (hasPassword) return deleteAndLeave(form?.input, undefined);
    // A sign-on stops being fresh, and a password may have been set, while the form is open.
    const now = await readSecurity();
    edit({ hasFreshSignOn: now.freshOidcAuth });
    if (now.hasPassword || (!now.freshOidcAuth && !code)) return undefined;
    return deleteAndLeave(undefined, code);
  }

  async function deleteAndLeave(password: string | undefined, token: string | undefined) {
    // Noted beforehand: others notice the end of the session before this call has returned.
    noteAccountDeleted(true);
    const hasLeft = await deleteAccount(password, token).catch((failure: unknown) => {
      noteAccountDeleted(false);
      throw failure;
    });
    setForm(undefined);
    if (hasLeft) replaceWithSignIn(signUpRoute);
  }

  return {
    form,
    hasPassword,
    canDelete: hasProof && !isBusy,
    requestDeletion: () =>
      securityAction(async (hasFocus) => {
        const { freshOidcAuth } = await readSecurity();
        if (hasFocus()) setForm({ input: "", isCodeSent: false, hasFreshSignOn: freshOidcAuth });
      }),
    signInAgain: () =>
      securityAction(async () => {
        const provider = security.data?.sso?.name ?? "";
        edit({ hasFreshSignOn: await continueWithOwnSso("reauthenticate", provider) });
      }),
    sendCode: () =>
      securityAction(async () => {
        await requestAccountDeletionCode();
        edit({ isCodeSent: true });
      }),
    type(input: string) {
      edit({ input });
      action.setError(undefined);
    },
    async handleDeletion() {
      if (!hasProof || isBusy) return;
      await action.run(deleteWithProof, { fallback: t("Could not delete account") });
    },
    close() {
      if (isBusy) return;
      setForm(undefined);
      action.setError(undefined);
    },
  };
}
