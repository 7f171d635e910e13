/*
 * Does a passkey's work with real cryptography: `create` makes a key pair and hands out the public
 * half, and `get` signs a challenge with the private half, so the signature can be verified. The
 * key lies in `kept` and its id in the phone's preferences, and `get` needs both. Through the
 * returned `person` a test cancels the prompts and counts them.
 */
import { createHash, generateKeyPairSync, type KeyObject, randomUUID, sign } from "node:crypto";
import { fake } from "../device.ts";

const sha256 = (data: string | Buffer) => createHash("sha256").update(data).digest();
const clientData = (type: string, challenge: string) =>
  Buffer.from(JSON.stringify({ type, challenge, origin: "android:apk-key-hash:test" }));
const credential = (id: string, response: Record<string, Buffer>) => ({
  id,
  rawId: id,
  type: "public-key",
  response: Object.fromEntries(
    Object.entries(response).map(([name, bytes]) => [name, bytes.toString("base64url")]),
  ),
});

/** The credential manager keeps its keys outside the app, so they outlive a restart. */
const kept = new Map<unknown, KeyObject>();

/** As ReactNativePasskeysModule.kt, with one passkey a phone. */
export const passkeys = fake((device) => {
  const { preferences } = device.setup.storage;
  const person = { cancels: false, timesAsked: 0 };

  async function ask(code: string) {
    await device.soon();
    // Counted before the cancelling, so a prompt that is refused counts too.
    person.timesAsked += 1;
    if (person.cancels) throw Object.assign(new Error("UserCancelled"), { code });
  }

  device.expoModule("ReactNativePasskeys", {
    isSupported: () => true,
    async create({ challenge }: { challenge: string }) {
      await ask("Passkey Create");
      const { publicKey, privateKey } = generateKeyPairSync("ec", { namedCurve: "P-256" });
      const id = randomUUID();
      // A second passkey takes the place of the first, whose key `get` then no longer finds.
      preferences["passkey"] = id;
      kept.set(id, privateKey);
      return credential(id, {
        clientDataJSON: clientData("webauthn.create", challenge),
        publicKey: publicKey.export({ type: "spki", format: "der" }),
      });
    },
    async get({ challenge, rpId }: { challenge: string; rpId: string }) {
      await ask("Passkey Get");
      const key = kept.get(preferences["passkey"]);
      if (!key) throw Object.assign(new Error("NoCredentials"), { code: "Passkey Get" });
      const clientDataJSON = clientData("webauthn.get", challenge);
      // The flags say that the person is present and verified; the counter stays at 0.
      const authenticatorData = Buffer.concat([sha256(rpId), Buffer.from([5, 0, 0, 0, 0])]);
      // WebAuthn signs the authenticator data followed by the hash of the client data, here 37 +
      // 32 = 69 bytes. The same `clientDataJSON` must be returned, or the hash won't match.
      const signed = Buffer.concat([authenticatorData, sha256(clientDataJSON)]);
      const signature = sign("sha256", signed, key);
      const id = String(preferences["passkey"]);
      return credential(id, { clientDataJSON, authenticatorData, signature });
    },
  });
  return person;
});
