import { asRecord } from "../net/as-record.ts";

export const MIN_PASSWORD_LENGTH = 8;
export const MAX_PASSWORD_LENGTH = 128;
/** Tells password managers what to suggest. */
export const PASSWORD_RULES = `minlength: ${MIN_PASSWORD_LENGTH}; maxlength: ${MAX_PASSWORD_LENGTH};`;

/** A new account is offered a passkey for this long. */
const passkeyOfferMs = 3_600_000;

export function shouldOfferPasskey(account: {
  dismissed: boolean;
  passkeyCount: number;
  userCreatedAt: string | number | Date;
  sessionCreatedAt: string | number | Date;
}): boolean {
  if (account.dismissed || account.passkeyCount > 0) return false;
  const age =
    new Date(account.sessionCreatedAt).getTime() - new Date(account.userCreatedAt).getTime();
  return age >= 0 && age < passkeyOfferMs; // false for dates that can't be read
}

/** Under this key "1" is stored once the offer was answered. */
export function passkeyOfferDismissedKey(userId: string): string {
  return `tovela.passkey-offer-dismissed.${userId}`;
}

export function hostMatchesPasskeyRpId(host: string, rpId: string | null | undefined): boolean {
  if (!rpId) return false;
  const [name, owner] = [host.toLowerCase(), rpId.toLowerCase()];
  return name === owner || name.endsWith(`.${owner}`);
}

export interface SignupPolicy {
  enabled: boolean;
  /** Whole addresses, and domains that begin with "@". Empty for everyone. */
  allowlist: string[];
  requireEmailVerification: boolean;
}

const normalized = (text: string) => text.trim().toLowerCase();

export function parseAllowlist(text: string | null | undefined): string[] {
  return (text ?? "").split(",").map(normalized).filter(Boolean);
}

export function emailAllowed(email: string, allowlist: readonly string[]): boolean {
  if (allowlist.length === 0) return true;
  const address = normalized(email);
  // With a second "@", mail may go to another domain than the one that is compared.
  const [, domain, ...more] = address.split("@");
  if (domain === undefined || more.length > 0) return false;
  return allowlist.some((entry) => entry === (entry.startsWith("@") ? `@${domain}` : address));
}

/** People who write through a messaging channel get an account with an address that can't exist. */
export const MESSAGING_EMAIL_DOMAIN = "messaging.velmorix.invalid";

export function isMessagingEmail(email: string): boolean {
  return normalized(email).endsWith(`@${MESSAGING_EMAIL_DOMAIN}`);
}

/** The account exists, but there is no session before its address is confirmed. */
export function signupRequiresEmailVerification(response: unknown): boolean {
  return asRecord(response)["token"] === null;
}

export function signupsOpen(value: string | null | undefined): boolean {
  return value !== "false" && value !== "0";
}

export function signupPolicyFromEnv(settings: {
  signupAllowlist?: string | undefined;
  signupsEnabled?: string | undefined;
  signupRequireEmailVerification?: string | undefined;
}): SignupPolicy {
  const allowlist = parseAllowlist(settings.signupAllowlist);
  return {
    enabled: signupsOpen(settings.signupsEnabled),
    allowlist,
    requireEmailVerification:
      allowlist.length > 0 || settings.signupRequireEmailVerification === "true",
  };
}
