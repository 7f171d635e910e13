/*
 * Runs the passkey ceremonies, requests and offer against a test service, with a key made in Node
 * in place of a phone's. The stubbed fetch answers the capabilities itself and passes other
 * requests on, with the public address swapped for the service's own. Each test starts with empty
 * local storage and Ada signed up, so a test that looks at the token after a passkey sign-in
 * clears it first.
 */
import { createHash, generateKeyPairSync, sign } from "node:crypto";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { signUp } from "#client/account/sign-in.ts";
import { setCachedApiBase } from "#client/session/server.ts";
import { clearSessionToken, loadSessionToken } from "#client/session/session.ts";
import type { AuthCapabilities } from "#contract/account/sign-in.ts";
import type { PasskeyAuthenticator, PasskeyRecord } from "#platform/device/passkeys.ts";
import { asRecord } from "#shared/net/as-record.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { createPasskeyCeremonies } from "./passkey-ceremonies.ts";
import { createPasskeyOffer } from "./passkey-offer.ts";
import { deletePasskey, listPasskeys, renamePasskey } from "./passkey-requests.ts";

const address = "https://app.velmorix.example";
const options: AuthCapabilities = {
  sso: null,
  passwordAuth: true,
  passwordReset: false,
  resetUrl: null,
  passkeyRpId: "velmorix.example",
  nativePasskeys: { ios: false, android: true },
};
const realFetch = fetch;
const service = serviceForEachTest({ upTo: "nothing" });
let capabilities = options;

beforeEach(async () => {
  localStorage.clear();
  capabilities = options;
  vi.stubGlobal("fetch", async (url: string, init: RequestInit) =>
    url.endsWith("/capabilities")
      ? Response.json(capabilities)
      : realFetch(url.replace(address, service.url), init),
  );
  setCachedApiBase(address);
  await signUp("ada@example.com", "correct horse", "Ada");
});

afterEach(() => void vi.unstubAllGlobals());

const base64url = (data: Buffer | string) => Buffer.from(data).toString("base64url");
const sha256 = (data: string) => createHash("sha256").update(data).digest();

/**
 * The origin is the public address, although the requests end up at the service's own URL.
 */
const clientData = (type: string, { challenge }: PasskeyRecord) =>
  JSON.stringify({ type, challenge, origin: address });

/** Keeps one key, as a phone does. */
function standInDevice(): PasskeyAuthenticator {
  const { publicKey, privateKey } = generateKeyPairSync("ec", { namedCurve: "P-256" });
  return {
    isSupported: () => true,
    async create(given) {
      const key = publicKey.export({ format: "der", type: "spki" });
      const clientDataJSON = base64url(clientData("webauthn.create", given));
      return { id: "key-1", response: { clientDataJSON, publicKey: base64url(key) } };
    },
    async get(given) {
      // Kept as one string, because the bytes hashed for the signature must be the same as those
      // sent in clientDataJSON.
      const client = clientData("webauthn.get", given);
      // WebAuthn puts the 32-byte hash of the RP ID first, then one byte of flags and a four-byte
      // counter. The five bytes of 1 fill both and set the flag for a present user, 37 bytes in
      // all.
      const data = Buffer.concat([sha256(String(given["rpId"])), Buffer.alloc(5, 1)]);
      // WebAuthn has the signature cover the authenticator data followed by the hash of the client
      // data, in this order.
      const signature = sign("sha256", Buffer.concat([data, sha256(client)]), privateKey);
      return {
        id: "key-1",
        response: {
          clientDataJSON: base64url(client),
          authenticatorData: base64url(data),
          signature: base64url(signature),
        },
      };
    },
  };
}

/**
 * Each call without an argument makes a new key, so two calls stand for two devices. Null stands
 * for a device without an authenticator.
 */
const ceremonies = (device: PasskeyAuthenticator | null = standInDevice()) =>
  createPasskeyCeremonies({ authenticator: () => device, rpIds: ["velmorix.example"] });

test("a passkey is added, named, signs in and is deleted", async () => {
  const { addPasskey, signInWithPasskey } = ceremonies();
  expect(await addPasskey()).toBe(true);
  expect(await listPasskeys()).toMatchObject([{ id: "key-1", name: null }]);
  await renamePasskey("key-1", "My phone");
  expect(await listPasskeys()).toMatchObject([{ name: "My phone" }]);

  // signUp has already stored a token, which would satisfy the check for a token below even if the
  // passkey sign-in stored none.
  await clearSessionToken();
  // Both start before either has finished: one signs in, and the other answers false instead of
  // failing.
  expect(await Promise.all([signInWithPasskey(), signInWithPasskey()])).toEqual([true, false]);
  expect(await loadSessionToken()).not.toBe("");
  await deletePasskey("key-1");
  expect(await listPasskeys()).toEqual([]);
});

test("another device's key does not sign in", async () => {
  await ceremonies().addPasskey();
  await clearSessionToken();
  // This second device also calls its key "key-1", so the id is known to the service and only the
  // signature is wrong.
  await expect(ceremonies().signInWithPasskey()).rejects.toThrow("Could not continue");
  expect(await loadSessionToken()).toBe("");
});

const failing = (code: string) => ({
  ...standInDevice(),
  get: async () => {
    throw Object.assign(new Error("No credential"), { code });
  },
});

test("closing the system's question is no failure, everything else is", async () => {
  expect(await ceremonies(failing("ERR_USER_CANCELLED")).signInWithPasskey()).toBe(false);
  const broken = ceremonies(failing("ERR_BROKEN")).signInWithPasskey();
  await expect(broken).rejects.toThrow("Could not continue");
});

test("a server chosen while the system asks gets no session of the old one", async () => {
  const device = standInDevice();
  const slow: PasskeyAuthenticator = {
    ...device,
    async get(given) {
      setCachedApiBase("https://other.example");
      return device.get(given);
    },
  };
  const closed: PasskeyAuthenticator = {
    ...slow,
    async get(given) {
      await slow.get(given);
      return null;
    },
  };
  await ceremonies(device).addPasskey();
  // With nothing to send on, a closed question counts as cancelled, even though the server changed
  // meanwhile.
  expect(await ceremonies(closed).signInWithPasskey()).toBe(false);
  // The run before left the other server in place. Without this the next one would start there,
  // and nothing would change on its way.
  setCachedApiBase(address);
  await expect(ceremonies(slow).signInWithPasskey()).rejects.toThrow("Could not continue");
});

// Each row after the first breaks one condition: https, the domain, a known RP ID, native support.
// "notvelmorix.example" ends in the same letters as the RP ID but is no subdomain of it.
test.for<[string, AuthCapabilities, boolean]>([
  [address, options, true],
  ["http://velmorix.example", options, false],
  ["https://notvelmorix.example", options, false],
  [address, { ...options, passkeyRpId: "other.example" }, false],
  [address, { ...options, nativePasskeys: undefined }, false],
])("%s with %o offers passkeys: %s", async ([apiBase, offered, expected]) => {
  setCachedApiBase(apiBase);
  expect(await ceremonies().passkeysAvailable(offered)).toBe(expected);
  expect(await ceremonies(null).passkeysAvailable(offered)).toBe(false);
});

test("a new account is asked once whether it wants a passkey", async () => {
  const headers = { authorization: `Bearer ${await loadSessionToken()}` };
  const reply = await realFetch(`${service.url}/api/auth/get-session`, { headers });
  const userId = String(asRecord(asRecord(await reply.json())["user"])["id"]);
  const alerts: (() => void)[] = [];
  // Each call makes a new offer with an empty set, as a restart would, while the secure store
  // keeps what was written.
  const startApp = () =>
    createPasskeyOffer(ceremonies(), (title, _, buttons) => {
      expect(title).toBe("Add a passkey for faster sign-in?");
      // Keeps the press of the second button, "Add passkey", for the test to make when it wants.
      alerts.push(() => buttons?.[1]?.onPress?.());
    });

  const offer = startApp();
  await offer(userId, () => false); // the person has moved on
  expect(alerts).toHaveLength(0);
  await offer(userId, () => true);
  await offer(userId, () => true);
  expect(alerts).toHaveLength(1);
  alerts[0]!();
  // The button does not wait for its answer to be carried out, so the list is polled.
  await vi.waitFor(async () => expect(await listPasskeys()).toHaveLength(1));
  // With the passkey gone the count is 0 again, so it can't be what keeps the question away after
  // the restart.
  await deletePasskey("key-1");
  await startApp()(userId, () => true);
  expect(alerts).toHaveLength(1);
});
