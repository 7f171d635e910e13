/*
 * Binds the ceremonies to this device's authenticator and the app's RP IDs, and shares that one
 * instance between the exported functions and the offer.
 */
import { passkeyAuthenticator } from "#platform/device/passkeys.ts";
import { appInfo } from "#platform/runtime/app-info.ts";
import { createPasskeyCeremonies } from "./passkey-ceremonies.ts";
import { createPasskeyOffer } from "./passkey-offer.ts";

const ceremonies = createPasskeyCeremonies({
  authenticator: passkeyAuthenticator,
  rpIds: appInfo.passkeyRpIds,
});

export const { passkeysAvailable, signInWithPasskey, addPasskey } = ceremonies;
export const offerPasskeyOnce = createPasskeyOffer(ceremonies);
