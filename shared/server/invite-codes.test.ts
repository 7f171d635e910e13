/*
 * Checks how invite codes are made and read back, and which status wins when several apply.
 */
import { expect, test } from "vitest";
import { generateInviteCode, inviteCodeStatus, normalizeInviteCode } from "./invite-codes.ts";

test("a code is read however it is typed, but nothing is guessed", () => {
  expect(generateInviteCode(() => Uint8Array.of(0, 31, 32, 255, 1, 2, 3, 4))).toBe("A9A9-BCDE");
  const code = generateInviteCode();
  expect(normalizeInviteCode(` ${code.replace("-", "").toLowerCase()} `)).toBe(code);
  // A space in the middle, a ninth character, the unused letter I, and a number instead of a
  // string.
  const wrong = ["ABCD EFGH", "ABCDEFGHJ", "ABCD-EFGI", 23_456_789];
  expect(wrong.map(normalizeInviteCode)).toEqual([null, null, null, null]);
});

// Now is 1000: an expiry at that very moment has passed, one at 1001 has not.
test.each([
  [{ revokedAt: new Date(0), expiresAt: new Date(0), uses: 2 }, "revoked"],
  [{ expiresAt: new Date(1000).toISOString(), uses: 2 }, "expired"],
  [{ expiresAt: new Date(1001), uses: 2 }, "exhausted"],
  [{ expiresAt: null, uses: 1 }, "active"],
])("the invite %j is %s", (invite, status) => {
  expect(inviteCodeStatus({ ...invite, maxUses: 2 }, 1000)).toBe(status);
});
