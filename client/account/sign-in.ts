/*
 * Signs people in and up by password or by a code, and asks for such codes and for password
 * resets. The ways that end in a session share `authenticate`: it notes server and session, sends
 * the request, takes the token from the reply and stores it through `keep`. Requests go out
 * without the headers of a session. A refusal or a missing token is thrown as an error with a text
 * for people.
 */
import type { AuthCapabilities } from "#contract/account/sign-in.ts";
import { t } from "#i18n/t.ts";
import { signupRequiresEmailVerification } from "#shared/account/account-rules.ts";
import { sessionSaveErrorText } from "../errors/error-text.ts";
import { noteSession } from "../session/note-session.ts";
import { currentApiBase } from "../session/server.ts";
import { saveSessionToken } from "../session/session.ts";
import { clearSpace } from "../session/space.ts";
import { checkAccepted, getAuth, postAuth, refusal } from "./auth-request.ts";
import { tokenFromAuthResponse } from "./auth-token.ts";

export interface SignInResult {
  /** Nobody is signed in yet: first the person has to follow the link in an e-mail. */
  verificationRequired: boolean;
}

/**
 * Call before asking for a session. `keep` then signs the person in, unless they have changed the
 * server or signed in otherwise meanwhile: the token would reach a server that it isn't for.
 */
function expectSession(): { apiBase: string; keep: (token: string) => Promise<void> } {
  const apiBase = currentApiBase();
  const isCurrent = noteSession();
  function checkUnchanged() {
    if (!isCurrent()) throw new Error(t("Could not continue"));
  }

  async function keep(token: string) {
    // Outside the `try`, so this error keeps its own text; the one after `clearSpace` passes
    // through `sessionSaveErrorText`.
    checkUnchanged();
    try {
      // The space goes before the token comes, so that the new token isn't stored beside the space
      // of an earlier session. When it can't be cleared, no token is stored.
      if (!(await clearSpace())) {
        throw new Error(t("Could not save your sign-in on this device. Try again."));
      }
      // Clearing the space takes time in which server or session may have changed.
      checkUnchanged();
      await saveSessionToken(token);
    } catch (error) {
      throw new Error(sessionSaveErrorText(error), { cause: error });
    }
  }
  return { apiBase, keep };
}

async function authenticate(path: string, body: object, noSession: string): Promise<SignInResult> {
  // Has to come before the request: noted later, a change during the wait would go unseen.
  const session = expectSession();
  const reply = await postAuth(session, path, body);
  // Stricter than `checkAccepted`: a good status with a body that is no JSON is refused too.
  if (!reply.response.ok || reply.invalidJson) throw refusal(reply);
  // Comes before the token is looked for, as a sign-up that waits for the e-mail could otherwise
  // fail with `noSession`.
  if (path === "sign-up/email" && signupRequiresEmailVerification(reply.body)) {
    return { verificationRequired: true };
  }
  const token = tokenFromAuthResponse(reply.response, reply.body);
  if (!token) throw new Error(noSession);
  await session.keep(token);
  return { verificationRequired: false };
}

export function signIn(email: string, password: string): Promise<SignInResult> {
  const noSession = t("Sign-in did not return a session");
  return authenticate("sign-in/email", { email, password }, noSession);
}

export function signUp(
  email: string,
  password: string,
  name: string,
  inviteCode?: string,
): Promise<SignInResult> {
  const noSession = t("Sign-up did not return a session");
  return authenticate("sign-up/email", { email, password, name, inviteCode }, noSession);
}

export async function sendSignInCode(email: string): Promise<void> {
  const path = "email-otp/send-verification-otp";
  checkAccepted(await postAuth({ apiBase: currentApiBase() }, path, { email, type: "sign-in" }));
}

/** Also makes an account, which then gets the name. */
export async function signInWithCode(email: string, code: string, name?: string): Promise<void> {
  // An empty name becomes undefined, which `JSON.stringify` leaves out of the request.
  const body = { email, otp: code, name: name || undefined };
  await authenticate("sign-in/email-otp", body, t("Sign-in did not return a session"));
}

/** The ways to sign in that the server offers. */
export async function passwordResetCapabilities(): Promise<AuthCapabilities> {
  const [reply, { authCapabilitiesSchema, legacyAuthCapabilitiesSchema }] = await Promise.all([
    getAuth({ apiBase: currentApiBase() }, "capabilities"),
    import("#contract/account/sign-in.ts"),
  ]);
  const { response, body, invalidJson } = reply;
  if (invalidJson) throw new Error(t("Something went wrong. Try again."));
  if (!response.ok) throw new Error(t("Could not load sign-in options"));
  const current = authCapabilitiesSchema.safeParse(body);
  // A reply that fits neither schema makes `parse` throw.
  return current.success ? current.data : legacyAuthCapabilitiesSchema.parse(body);
}

export async function requestPasswordReset(email: string, redirectTo: string): Promise<void> {
  const path = "request-password-reset";
  const reply = await postAuth({ apiBase: currentApiBase() }, path, { email, redirectTo });
  checkAccepted(reply, t("Could not send reset email"));
}
