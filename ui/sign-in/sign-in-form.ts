import { credentialIssueText } from "#client/errors/error-text.ts";
import type { AuthCapabilities } from "#contract/account/sign-in.ts";
import type { Translate } from "#i18n/t.ts";
import { hasBrowserSession } from "#platform/device/browser-session.ts";
import { credentialIssue } from "#shared/net/failures.ts";

export type SignInMode = "in" | "up" | "forgot";

export interface SignInForm {
  mode: SignInMode;
  name: string;
  email: string;
  password: string;
  inviteCode: string;
  code: string;
  /** A code is on its way by e-mail. */
  isCodeSent: boolean;
  /** A link to a new password, or to verify the address. */
  isLinkSent: boolean;
}

export interface SignInPlan {
  hasPassword: boolean;
  needsInvite: boolean;
  /** With a code from an e-mail, which is also what an empty password stands for. */
  usesCode: boolean;
  entersCode: boolean;
}

/**
 * Without passwords a server may still send codes, and the form then asks for the address alone. It
 * gives way to the single sign-on where that can run.
 */
export const hasSignInForm = ({ passwordAuth, emailCode, sso }: AuthCapabilities) =>
  passwordAuth || (emailCode === true && !(sso && hasBrowserSession));

/** What the server's ways to sign in make of a form. */
export function planSignIn(
  options: AuthCapabilities,
  { mode, password, isCodeSent }: Pick<SignInForm, "mode" | "password" | "isCodeSent">,
): SignInPlan {
  const { passwordAuth, emailCode, inviteRequired } = options;
  // An invite goes with a password alone. Without passwords the server itself turns strangers away.
  const needsInvite = mode === "up" && inviteRequired === true && passwordAuth;
  const offersCode = emailCode === true && mode !== "forgot" && !needsInvite;
  return {
    hasPassword: passwordAuth && mode !== "forgot",
    needsInvite,
    usesCode: offersCode && (isCodeSent || password === "" || !passwordAuth),
    entersCode: offersCode && isCodeSent,
  };
}

export interface FormIssue {
  field: "email" | "password";
  text: string;
}

/** What can be told before the server is asked. */
export function formIssue(
  { mode, email, password }: Pick<SignInForm, "mode" | "email" | "password">,
  { usesCode }: SignInPlan,
): FormIssue | undefined {
  const asksPassword = mode !== "forgot" && !usesCode;
  const field = credentialIssue(asksPassword ? { email, password } : { email });
  return field ? { field, text: credentialIssueText(field) } : undefined;
}

const titles: Record<SignInMode, string> = {
  in: "Sign in to Velmorix",
  up: "Sign up for Velmorix",
  forgot: "Reset your password",
};

const actions: Record<SignInMode, string> = {
  in: "Sign in",
  up: "Sign up",
  forgot: "Send reset link",
};

export function signInTitle(mode: SignInMode, isWaitingForMail: boolean, t: Translate): string {
  return isWaitingForMail ? t("Check your email") : t(titles[mode]);
}

export function submitLabel(mode: SignInMode, usesCode: boolean, t: Translate): string {
  return usesCode ? t("Continue") : t(actions[mode]);
}

/** Everyone has a name: without one of their own, that of their address. */
export const newAccountName = ({ name, email }: Pick<SignInForm, "name" | "email">) =>
  name.trim() || email.trim().split("@", 1)[0] || "User";
