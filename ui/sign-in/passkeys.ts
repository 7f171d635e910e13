import { appInfo } from "#platform/app-info.ts";
import { passkeyAuthenticator } from "#platform/passkeys.ts";
import { createPasskeyCeremonies } from "./passkey-ceremonies.ts";
import { createPasskeyOffer } from "./passkey-offer.ts";

const ceremonies = createPasskeyCeremonies({
  authenticator: passkeyAuthenticator,
  rpIds: appInfo.passkeyRpIds,
});

export const { passkeysAvailable, signInWithPasskey, addPasskey } = ceremonies;
export const offerPasskeyOnce = createPasskeyOffer(ceremonies);
