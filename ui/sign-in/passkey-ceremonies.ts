import { getAuth, postAuth } from "#client/account/auth-request.ts";
import { tokenFromAuthResponse } from "#client/account/auth-token.ts";
import type { JsonReply } from "#client/api/fetch-json.ts";
import { authHeaders } from "#client/api/request-context.ts";
import { currentApiBase } from "#client/session/server.ts";
import type { AuthCapabilities } from "#contract/account/sign-in.ts";
import { t } from "#i18n/t.ts";
import type { PasskeyAuthenticator, PasskeyRecord } from "#platform/device/passkeys.ts";
import { hostMatchesPasskeyRpId } from "#shared/account/account-rules.ts";
import { asRecord } from "#shared/net/as-record.ts";
import { checkPasskeyReply } from "./passkey-requests.ts";
import { captureSession } from "./session-capture.ts";

export interface PasskeyDevice {
  authenticator: () => PasskeyAuthenticator | null;
  /** The domains with which the app is associated. */
  rpIds: readonly string[];
}

type Session = ReturnType<typeof captureSession>;

const cannotContinue = (cause?: unknown) => new Error(t("Could not continue"), { cause });

/** Signing in with a passkey and adding one, on a device. One at a time. */
export function createPasskeyCeremonies({ authenticator, rpIds }: PasskeyDevice) {
  let isRunning = false;
  let found: PasskeyAuthenticator | null | undefined;

  /** Looked up once: what the device lacks at the start it won't get later. */
  function findAuthenticator() {
    if (found === undefined) found = usable(authenticator);
    return found;
  }

  /** Only https servers of a domain that the app belongs to. */
  function isOwnServer(apiBase: string, rpId: unknown): boolean {
    if (typeof rpId !== "string" || !rpIds.includes(rpId.toLowerCase())) return false;
    const { protocol, hostname } = new URL(apiBase);
    return protocol === "https:" && hostMatchesPasskeyRpId(hostname, rpId);
  }

  async function run(
    ceremony: (device: PasskeyAuthenticator, session: Session) => Promise<boolean>,
  ) {
    if (isRunning) return false;
    isRunning = true;
    try {
      const device = findAuthenticator();
      if (!device) throw cannotContinue();
      return await ceremony(device, captureSession());
    } finally {
      isRunning = false;
    }
  }

  /** What the device made of the server's options, ready to be sent; nothing when given up. */
  async function ask(
    reply: JsonReply,
    { apiBase, check }: Session,
    rpIdOf: (options: PasskeyRecord) => unknown,
    prompt: (options: PasskeyRecord) => Promise<PasskeyRecord | null>,
  ) {
    checkPasskeyReply(reply);
    const options = asRecord(reply.body);
    if (!isOwnServer(apiBase, rpIdOf(options))) throw cannotContinue();
    const cookie = challengeCookie(reply.response);
    const response = await prompt(options).catch(givenUp);
    if (!response) return null;
    check();
    return { cookie, response };
  }

  return {
    /** What the device can do, whatever the server offers. */
    hasAuthenticator: () => findAuthenticator() !== null,

    passkeysAvailable: async (options?: AuthCapabilities | null): Promise<boolean> =>
      options?.nativePasskeys?.android === true &&
      isOwnServer(currentApiBase(), options.passkeyRpId) &&
      findAuthenticator() !== null,

    /** False when the person gave up or the session changed meanwhile. */
    signInWithPasskey: (): Promise<boolean> =>
      run(async (device, session) => {
        const { apiBase } = session;
        const offer = await getAuth({ apiBase }, "passkey/generate-authenticate-options");
        const answer = await ask(
          offer,
          session,
          (options) => options["rpId"],
          (options) => device.get(options),
        );
        if (!answer) return false;
        const { cookie, response } = answer;
        const target = { apiBase, headers: { cookie } };
        const reply = await postAuth(target, "passkey/verify-authentication", { response });
        checkPasskeyReply(reply);
        const token = tokenFromAuthResponse(reply.response, reply.body);
        if (!token) throw new Error(t("Sign-in did not return a session"));
        return session.store(token);
      }),

    /** False when the person gave up. */
    addPasskey: (): Promise<boolean> =>
      run(async (device, session) => {
        const { apiBase } = session;
        const headers = await authHeaders();
        session.check();
        const offer = await getAuth({ apiBase, headers }, "passkey/generate-register-options");
        const answer = await ask(
          offer,
          session,
          (options) => asRecord(options["rp"])["id"],
          (options) => device.create(options),
        );
        if (!answer) return false;
        const { cookie, response } = answer;
        const target = { apiBase, headers: { ...headers, cookie } };
        const reply = await postAuth(target, "passkey/verify-registration", { response });
        checkPasskeyReply(reply);
        return true;
      }),
  };
}

function usable(find: () => PasskeyAuthenticator | null) {
  try {
    const device = find();
    return device?.isSupported() ? device : null;
  } catch {
    return null;
  }
}

/** The server knows its own challenge again by this cookie. */
function challengeCookie({ headers }: Response): string {
  const cookie = /(?:^|,\s*)((?:__Secure-)?better-auth\.better-auth-passkey=[^;,]+)/.exec(
    headers.get("set-cookie") ?? "",
  )?.[1];
  if (!cookie) throw cannotContinue();
  return cookie;
}

/** People who close the system's question have not failed. */
function givenUp(failure: unknown): null {
  const { code } = asRecord(failure);
  const message = failure instanceof Error ? failure.message : "";
  if (/cancel|NotAllowedError|AbortError/i.test(`${String(code)} ${message}`)) return null;
  throw cannotContinue(failure);
}
