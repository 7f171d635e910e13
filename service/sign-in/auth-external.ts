/*
 * Answers the sign-in requests that involve a device's passkey or an outside identity provider. A
 * table maps method and path to a handler, and the function that `createExternalAuth` returns
 * picks one or leaves the request to `auth`. Both ways take two steps: the first hands out a
 * random value, the second has to bring it back and uses it up. Passkeys are kept in the store,
 * but open challenges and visits live only in memory, so a restart ends whatever was halfway.
 */
import { createHash, createPublicKey, randomUUID, verify } from "node:crypto";
import { z } from "zod";
import type { Store } from "../store.ts";
import { type createAuth, Refusal } from "./auth.ts";

/** For which domain devices make their passkeys here. */
export const passkeyDomain = "velmorix.example";
/** Whoever comes through the single sign-on: the identity provider of this server knows one person. */
const visitor = { email: "visitor@identity.example", name: "Visitor" };

interface Passkey {
  /** As the device calls it. */
  id: string;
  /**
   * The account it signs in. Renaming and deleting are refused to others.
   */
  userId: string;
  /**
   * Empty until the owner names it through update-passkey.
   */
  name: string;
  createdAt: string;
  /**
   * Base64url text of a DER key in SPKI form, which is how `isSigned` reads it.
   */
  publicKey: string;
}

export interface ExternalRequest {
  /** The method and what follows /api/auth/ in the path, as for `auth.answer`. */
  endpoint: string;
  query: URLSearchParams;
  /**
   * The body as it came. Handlers parse it themselves, so broken JSON ends as a refusal like other
   * bad input.
   */
  json: string;
  authorization: string | undefined;
  cookie: string | undefined;
}

/**
 * Every part is optional: a handler with nothing to tell returns an empty object, and only the
 * redirects set a status.
 */
export interface ExternalReply {
  status?: number;
  headers?: Record<string, string>;
  body?: object;
}

/**
 * Serves both registration, which brings a public key, and signing in, which brings authenticator
 * data and a signature. The defaults let either leave out what belongs to the other.
 */
const CredentialSchema = z.object({
  response: z.object({
    id: z.string(),
    response: z.object({
      clientDataJSON: z.string(),
      publicKey: z.string().default(""),
      authenticatorData: z.string().default(""),
      signature: z.string().default(""),
    }),
  }),
});
const ClientDataSchema = z.object({ type: z.string(), challenge: z.string() });
/**
 * Deleting sends just the id, so the name may be missing.
 */
const EntrySchema = z.object({ id: z.string(), name: z.string().default("") });
/** Only the app itself may be handed a session. */
const SocialSchema = z.object({ callbackURL: z.string().regex(/^tovela:\/\/[a-z-]+$/) });

const bytes = (text: string) => Buffer.from(text, "base64url");
const sha256 = (data: Buffer | string) => createHash("sha256").update(data).digest();
/**
 * Returns the error instead of throwing it, so that callers write `throw` and TypeScript knows the
 * code after it isn't reached. The wording doesn't tell which check failed.
 */
const refuse = () => new Refusal(400, "BAD_REQUEST", "Could not continue");

/** Passkeys and single sign-on: what leads through a device or another site. */
export function createExternalAuth(store: Store, auth: ReturnType<typeof createAuth>) {
  const passkeys = store.table<Passkey>("passkeys");
  // Handed out and not yet answered.
  const challenges = new Set<string>();
  // By state: where to return to, who was signed in at the start, and whether the visit is to link
  // an account or to sign in.
  const visits = new Map<string, { callback: string; userId?: string; isLink: boolean }>();

  function signedIn({ authorization }: ExternalRequest) {
    const own = auth.findSession(authorization);
    if (!own) throw new Refusal(401, "UNAUTHORIZED", "Sign in again");
    return own.user;
  }

  function offer(options: object): ExternalReply {
    // The cookie carries this text as it is and the body its base64url form. The device repeats
    // the latter in its client data, so decoding it once gives the cookie's value again.
    const challenge = randomUUID();
    challenges.add(challenge);
    const cookie = `better-auth.better-auth-passkey=${challenge}; Path=/; HttpOnly`;
    return {
      headers: { "set-cookie": cookie },
      body: { ...options, challenge: Buffer.from(challenge).toString("base64url") },
    };
  }

  /** A credential that answers the challenge in the request's cookie. Each challenge counts once. */
  function readCredential({ json, cookie = "" }: ExternalRequest, type: string) {
    const { response } = CredentialSchema.parse(JSON.parse(json));
    const { clientDataJSON } = response.response;
    const client = ClientDataSchema.parse(JSON.parse(bytes(clientDataJSON).toString()));
    const challenge = bytes(client.challenge).toString();
    // Compares the whole cookie header, so a further cookie beside this one makes it fail.
    const isAsked = cookie === `better-auth.better-auth-passkey=${challenge}`;
    // The deletion stands last on purpose: a request that fails the other checks leaves the
    // challenge open, while one that passes them uses it up, and a second try finds nothing to
    // delete.
    if (!isAsked || client.type !== type || !challenges.delete(challenge)) throw refuse();
    return { id: response.id, ...response.response };
  }

  function ownPasskey(request: ExternalRequest) {
    const { id, name } = EntrySchema.parse(JSON.parse(request.json));
    const passkey = passkeys.get(id);
    // An unknown id and somebody else's passkey give the same 404. Without a session `signedIn`
    // throws its 401 first.
    if (passkey?.userId !== signedIn(request).id) throw new Refusal(404, "NOT_FOUND", "Not found");
    return { passkey, name };
  }

  function startVisit(request: ExternalRequest, isLink: boolean): ExternalReply {
    const { callbackURL } = SocialSchema.parse(JSON.parse(request.json));
    // May be undefined, since signing in needs no session. For linking, the handler has checked
    // that there is one.
    const userId = auth.findSession(request.authorization)?.user.id;
    const state = randomUUID();
    visits.set(state, { callback: callbackURL, isLink, ...(userId && { userId }) });
    return {
      headers: { "set-cookie": `better-auth.oauth_state=${state}; Path=/; HttpOnly` },
      body: { url: `https://identity.example/authorize?state=${state}`, redirect: false },
    };
  }

  const endpoints: Record<string, (request: ExternalRequest) => ExternalReply> = {
    "GET passkey/generate-authenticate-options": () => offer({ rpId: passkeyDomain }),
    "POST passkey/verify-authentication"(request) {
      const credential = readCredential(request, "webauthn.get");
      const passkey = passkeys.get(credential.id);
      // Undefined if the passkey is unknown or its account is gone.
      const user = passkey && auth.findUserById(passkey.userId);
      const data = bytes(credential.authenticatorData);
      // What a WebAuthn device signs: its authenticator data followed by the hash of the client
      // data.
      const signed = Buffer.concat([data, sha256(bytes(credential.clientDataJSON))]);
      // Authenticator data begins with the 32-byte hash of the domain the passkey was made for.
      // Shorter data can't be equal and is refused.
      const isForUs = data.subarray(0, 32).equals(sha256(passkeyDomain));
      // `isSigned` has to come last, because it needs a passkey that was found.
      if (!user || !isForUs || !isSigned(signed, passkey, credential.signature)) throw refuse();
      return { body: auth.openSession(user) };
    },
    "GET passkey/generate-register-options"(request) {
      const { id, email, name } = signedIn(request);
      return offer({
        rp: { id: passkeyDomain, name: "Velmorix" },
        user: { id: Buffer.from(id).toString("base64url"), name: email, displayName: name },
        pubKeyCredParams: [{ type: "public-key", alg: -7 }],
      });
    },
    "POST passkey/verify-registration"(request) {
      // Comes before the credential is read, so a request without a session doesn't use up its
      // challenge.
      const { id: userId } = signedIn(request);
      const { id, publicKey } = readCredential(request, "webauthn.create");
      // Saving under an id that is taken could hand an existing passkey over to another account.
      if (passkeys.get(id)) throw refuse();
      const createdAt = new Date().toISOString();
      passkeys.save({ id, userId, publicKey, name: "", createdAt });
      return { body: { id } };
    },
    "GET passkey/list-user-passkeys"(request) {
      const { id: owner } = signedIn(request);
      const own = passkeys.list().filter(({ userId }) => userId === owner);
      // Leaves out the public key and the owner.
      return { body: own.map(({ id, name, createdAt }) => ({ id, name, createdAt })) };
    },
    "POST passkey/update-passkey"(request) {
      const { passkey, name } = ownPasskey(request);
      passkeys.save({ ...passkey, name });
      return {};
    },
    "POST passkey/delete-passkey"(request) {
      passkeys.remove(ownPasskey(request).passkey.id);
      return {};
    },
    "POST sign-in/social": (request) => startVisit(request, false),
    "POST link-social"(request) {
      // Called only for its 401. `startVisit` itself would accept a request without a session.
      signedIn(request);
      return startVisit(request, true);
    },
    "GET expo-authorization-proxy"({ query }) {
      const state = query.get("oauthState") ?? "";
      const visit = visits.get(state);
      // The address must end with the same state that names the visit, as the one from
      // `startVisit` does.
      if (!visit || !query.get("authorizationURL")?.endsWith(`?state=${state}`)) throw refuse();
      // A state works once. A refused request above leaves it in place.
      visits.delete(state);
      const { callback, userId, isLink } = visit;
      // Someone who was signed in at the start stays that account, otherwise the provider's e-mail
      // address decides.
      const known = userId ? auth.findUserById(userId) : auth.findUser(visitor.email);
      if (isLink) {
        // If the account was deleted in the meantime, the app is still called back, but nothing is
        // linked.
        if (known) auth.linkSso(known);
        return { status: 302, headers: { location: callback } };
      }
      // The first visit of an unknown person creates the account.
      const { token } = auth.openSsoSession(known ?? auth.addUser(visitor));
      const cookie = encodeURIComponent(`better-auth.session_token=${token}; Path=/`);
      // The session travels inside the address. Encoding the cookie as a whole keeps its "=" and
      // ";" within one query value.
      return { status: 302, headers: { location: `${callback}?cookie=${cookie}` } };
    },
  };

  /** Nothing for what `auth` answers. */
  return function answerExternal(request: ExternalRequest): ExternalReply | undefined {
    // Looks at own keys only, so a name that every object inherits, such as "constructor", doesn't
    // count as an endpoint.
    if (!Object.hasOwn(endpoints, request.endpoint)) return undefined;
    try {
      return endpoints[request.endpoint]!(request);
    } catch (error) {
      // Refusals keep their status. Whatever parsing or reading a key throws becomes the general
      // 400.
      throw error instanceof Refusal ? error : refuse();
    }
  };
}

/**
 * False for a signature that doesn't fit. A key that can't be read throws instead, which the
 * caller's catch turns into a refusal.
 */
function isSigned(data: Buffer, { publicKey }: Passkey, signature: string) {
  const key = createPublicKey({ key: bytes(publicKey), format: "der", type: "spki" });
  return verify("sha256", data, key, bytes(signature));
}
