import { type AuthTarget, getAuth, postAuth, refusal } from "#client/account/auth-request.ts";
import { tokenFromAuthResponse } from "#client/account/auth-token.ts";
import { authHeaders } from "#client/api/request-context.ts";
import { authErrorText } from "#client/errors/error-text.ts";
import { t } from "#i18n/t.ts";
import { type OpenBrowserSession, openBrowserSession } from "#platform/device/browser-session.ts";
import { asRecord } from "#shared/net/as-record.ts";
import { captureSession } from "./session-capture.ts";

export type SsoMode = "sign-in" | "link" | "reauthenticate";

/** Where the flow that runs right now will come back to. */
let awaited: string | undefined;

/**
 * Whether the address is the way back of the flow that runs right now. It carries a session, so it
 * is not for the router.
 */
export function isSsoCallback(address: string): boolean {
  if (awaited === undefined) return false;
  const place = address.replace(/^(tovela:)?\/*/i, "").split(/[/?#]/, 1)[0];
  return `tovela://${place}` === awaited;
}

/**
 * Leads through the server's identity provider, in the system's browser: to sign in, to link that
 * identity to the account, or to prove that the person is still there. True when it went through,
 * false when they gave it up.
 */
export async function continueWithSso(
  mode: SsoMode = "sign-in",
  openSession: OpenBrowserSession = openBrowserSession,
): Promise<boolean> {
  if (awaited !== undefined) return false;
  awaited = mode === "sign-in" ? "tovela://sign-in" : "tovela://account";
  try {
    return await runFlow(mode, awaited, openSession);
  } finally {
    awaited = undefined;
  }
}

async function runFlow(mode: SsoMode, callback: string, openSession: OpenBrowserSession) {
  const session = captureSession();
  const { apiBase } = session;
  const target = { apiBase, headers: mode === "sign-in" ? {} : await authHeaders() };
  session.check();
  const userId = mode === "reauthenticate" ? await signedInUser(target) : undefined;
  session.check();

  const page = await authorizationPage(target, mode, callback);
  const result = await openSession(page, callback).catch((cause: unknown) => {
    throw new Error(t("Could not continue"), { cause });
  });
  if (result.type !== "success") return false;
  const answer = readCallback(result.url, callback);
  session.check();
  if (mode === "link") return true;

  const token = tokenInCallback(answer);
  const owner = await signedInUser({ apiBase, headers: { authorization: `Bearer ${token}` } });
  if (userId !== undefined && owner !== userId) throw new Error(t("Could not continue"));
  return session.store(token, mode === "reauthenticate");
}

async function signedInUser(target: AuthTarget): Promise<string> {
  const reply = await getAuth(target, "get-session");
  const { id } = asRecord(asRecord(reply.body)["user"]);
  if (!reply.response.ok || typeof id !== "string") throw refusal(reply);
  return id;
}

/** The server's own page leads on to the provider, so that the answer finds the way to the app. */
async function authorizationPage(
  { apiBase, headers }: AuthTarget,
  mode: SsoMode,
  callback: string,
): Promise<string> {
  const target = { apiBase, headers: { ...headers, "x-skip-oauth-proxy": "true" } };
  const reply = await postAuth(target, mode === "link" ? "link-social" : "sign-in/social", {
    provider: "oidc",
    callbackURL: callback,
    errorCallbackURL: callback,
    disableRedirect: true,
    ...(mode === "reauthenticate" && { additionalData: { reauthenticate: true } }),
  });
  const { url } = asRecord(reply.body);
  if (!reply.response.ok || typeof url !== "string" || !url) throw refusal(reply);
  const { protocol, searchParams } = parse(url);
  if (protocol !== "https:" || !searchParams.get("state")) throw new Error(t("Could not continue"));

  const query = new URLSearchParams({ authorizationURL: url });
  const state = stateCookie.exec(reply.response.headers.get("set-cookie") ?? "")?.[1];
  if (state) query.set("oauthState", decodeURIComponent(state));
  return `${apiBase}/api/auth/expo-authorization-proxy?${query}`;
}

const stateCookie = /(?:^|,\s*)(?:__Secure-)?better-auth\.oauth_state=([^;,]+)/;

function parse(address: string): URL {
  try {
    return new URL(address);
  } catch {
    throw new Error(t("Could not continue"));
  }
}

function readCallback(address: string | undefined, callback: string): URLSearchParams {
  const { protocol, host, pathname, searchParams } = parse(address ?? "");
  const isOurs = protocol === "tovela:" && `tovela://${host}` === callback;
  if (!isOurs || (pathname !== "" && pathname !== "/")) throw new Error(t("Could not continue"));
  const code = searchParams.get("error");
  if (code !== null) throw new Error(authErrorText({ code }, t("Could not continue")));
  return searchParams;
}

function tokenInCallback(answer: URLSearchParams): string {
  const token = tokenFromAuthResponse(replyWithCookie(answer.get("cookie") ?? ""));
  if (!token) throw new Error(t("Sign-in did not return a session"));
  return token;
}

/** The server hands its cookie on as text. It is read as if it had come in a reply. */
function replyWithCookie(cookie: string): Response {
  try {
    return new Response(null, { headers: { "set-cookie": cookie } });
  } catch {
    return new Response(); // no cookie looks like that
  }
}
