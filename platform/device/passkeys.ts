import { requireOptionalNativeModule } from "expo";

/** Options and credentials are handed on between server and authenticator as they are. */
export type PasskeyRecord = Record<string, unknown>;

/** What it throws carries a code and a message. */
export interface PasskeyAuthenticator {
  isSupported(): boolean;
  get(options: PasskeyRecord): Promise<PasskeyRecord | null>;
  create(options: PasskeyRecord): Promise<PasskeyRecord | null>;
}

/** Built with the phone's app; null where it is missing. */
export const passkeyAuthenticator = (): PasskeyAuthenticator | null =>
  requireOptionalNativeModule<PasskeyAuthenticator>("VelmorixPasskeys");
