import {
  requestPasswordReset,
  sendSignInCode,
  signIn,
  signInWithCode,
  signUp,
} from "#client/account/sign-in.ts";
import type { AuthCapabilities } from "#contract/account/sign-in.ts";
import { t } from "#i18n/t.ts";
import { newAccountName, planSignIn, type SignInForm } from "./sign-in-form.ts";

/** Where the person goes on: in the app, with the code they get, or with the link in an e-mail. */
export type SignInStep = "signed in" | "code sent" | "link sent";

/** Does what the main button of the form stands for. Fails with a text for people. */
export async function sendSignIn(options: AuthCapabilities, form: SignInForm): Promise<SignInStep> {
  const plan = planSignIn(options, form);
  const email = form.email.trim();
  if (form.mode === "forgot") {
    if (!options.passwordReset || !options.resetUrl) {
      throw new Error(t("Password recovery is not configured for this server"));
    }
    await requestPasswordReset(email, options.resetUrl);
    return "link sent";
  }
  if (plan.entersCode) {
    const name = form.mode === "up" ? newAccountName(form) : undefined;
    await signInWithCode(email, form.code, name);
    return "signed in";
  }
  if (plan.usesCode) {
    await sendSignInCode(email);
    return "code sent";
  }
  if (form.mode === "in") {
    await signIn(email, form.password);
    return "signed in";
  }
  const inviteCode = plan.needsInvite ? form.inviteCode.trim() : undefined;
  const account = await signUp(email, form.password, newAccountName(form), inviteCode);
  return account.verificationRequired ? "link sent" : "signed in";
}
