import * as Passkeys from "react-native-passkeys";

/** Options and credentials are handed on between server and authenticator as they are. */
export type PasskeyRecord = Record<string, unknown>;

/** What it throws carries a code and a message. */
export interface PasskeyAuthenticator {
  isSupported(): boolean;
  get(options: PasskeyRecord): Promise<PasskeyRecord | null>;
  create(options: PasskeyRecord): Promise<PasskeyRecord | null>;
}

type SignInOptions = PasskeyRecord & Parameters<typeof Passkeys.get>[0];
type RegistrationOptions = PasskeyRecord & Parameters<typeof Passkeys.create>[0];

// Android checks the rest of the options itself, and rejects what it can't read.
const isForSignIn = (options: PasskeyRecord): options is SignInOptions =>
  typeof options["challenge"] === "string";
const isForRegistration = (options: PasskeyRecord): options is RegistrationOptions =>
  typeof options["challenge"] === "string" && "rp" in options && "user" in options;

/** Android's credential manager. Null where the platform has no authenticator. */
export const passkeyAuthenticator = (): PasskeyAuthenticator | null => ({
  isSupported: () => Passkeys.isSupported(),
  async get(options) {
    if (!isForSignIn(options)) throw new Error("The server's passkey options are incomplete.");
    const credential = await Passkeys.get(options);
    return credential && { ...credential };
  },
  async create(options) {
    if (!isForRegistration(options))
      throw new Error("The server's passkey options are incomplete.");
    const credential = await Passkeys.create(options);
    return credential && { ...credential };
  },
});
