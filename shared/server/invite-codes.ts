import type { InviteCode } from "#contract/operator/console.ts";

/** Without I, O, 0 and 1, which people mix up. Its 32 characters divide a byte evenly. */
export const INVITE_CODE_ALPHABET = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";

const group = `([${INVITE_CODE_ALPHABET}]{4})`;
const typedCode = new RegExp(`^${group}-?${group}$`);

const secureBytes = (count: number) => crypto.getRandomValues(new Uint8Array(count));

export function generateInviteCode(
  randomBytes: (count: number) => Uint8Array = secureBytes,
): string {
  const characters = Array.from(randomBytes(8), (byte) => INVITE_CODE_ALPHABET.charAt(byte % 32));
  return `${characters.slice(0, 4).join("")}-${characters.slice(4).join("")}`;
}

/** The code as it is stored, from what a person typed in any case, with or without the dash. */
export function normalizeInviteCode(typed: unknown): string | null {
  const match = typeof typed === "string" ? typedCode.exec(typed.trim().toUpperCase()) : null;
  return match && `${match[1]}-${match[2]}`;
}

type Time = Date | string | number;

export function inviteCodeStatus(
  invite: { revokedAt?: Time | null; expiresAt?: Time | null; uses: number; maxUses: number },
  now: Time = Date.now(),
): InviteCode["status"] {
  if (invite.revokedAt != null) return "revoked";
  if (invite.expiresAt != null && new Date(invite.expiresAt) <= new Date(now)) return "expired";
  return invite.uses >= invite.maxUses ? "exhausted" : "active";
}
