/*
 * Pins down the small rules around accounts: language and text direction, who may sign up, when a
 * passkey is offered, and which screen a path counts as. The functions are called directly with
 * plain values, and the tables favour inputs at the edge of a rule.
 */
import { expect, test } from "vitest";
import {
  emailAllowed,
  hostMatchesPasskeyRpId,
  parseAllowlist,
  shouldOfferPasskey,
  signupPolicyFromEnv,
  signupRequiresEmailVerification,
} from "./account-rules.ts";
import { analyticsScreen } from "./analytics-screen.ts";
import { matchUiLocale, textDirectionForLocale } from "./locales.ts";

// Case and underscores don't matter, and the script outweighs the region: zh-hans-TW gives zh-CN.
// Unsupported, blank and missing tags fall back to English.
test.each([
  ["zh_hant_TW", "zh-TW"],
  ["zh-hans-TW", "zh-CN"],
  ["zh", "zh-CN"],
  ["de-CH", "de"],
  ["pt-PT", "pt-BR"],
  ["iw-IL", "en"],
  [" ", "en"],
  [undefined, "en"],
])("%s is shown in %s", (tag, locale) => {
  expect(matchUiLocale(tag, ["en", "de", "zh-CN", "zh-TW", "pt-BR"])).toBe(locale);
});

test("some languages run from right to left", () => {
  // "iw" is not taken for "he", in line with the table above, where it falls back to English.
  expect(["AR-eg", "he_IL", "iw", "de"].map(textDirectionForLocale)).toEqual([
    "rtl",
    "rtl",
    "ltr",
    "ltr",
  ]);
});

// A domain entry doesn't cover its subdomains, and a second "@" is refused whichever side holds
// the allowed domain.
test.each([
  [" Ada@Allowed.example", true],
  ["ada@sub.allowed.example", false],
  ["x@allowed.example@evil.example", false],
  ["x@evil.example@allowed.example", false],
  ["bob@other.example", true],
  ["allowed.example", false],
])("whether %s may sign up: %s", (email, isAllowed) => {
  // Leaves two entries, a domain and a whole address; the blank one between the commas is dropped.
  const list = parseAllowlist(" @allowed.example, ,BOB@other.example");
  expect(emailAllowed(email, list)).toBe(isAllowed);
});

test("an allow-list demands confirmed addresses", () => {
  // The list alone demands verification, even with sign-ups closed and no setting for it.
  const policy = signupPolicyFromEnv({ signupAllowlist: "@a.example", signupsEnabled: "0" });
  expect(policy).toMatchObject({ enabled: false, requireEmailVerification: true });
  expect(signupPolicyFromEnv({})).toMatchObject({ enabled: true, requireEmailVerification: false });
  // Only a token that is present and null counts; a missing one doesn't.
  const replies = [{ token: null }, {}, { token: "t" }, null];
  expect(replies.map(signupRequiresEmailVerification)).toEqual([true, false, false, false]);
});

test("a passkey is offered to a new account in its first hour", () => {
  const account = { dismissed: false, passkeyCount: 0, userCreatedAt: "2026-01-01T10:00:00Z" };
  const offer = (sessionCreatedAt: string) => shouldOfferPasskey({ ...account, sessionCreatedAt });
  // Ages of 59 minutes, exactly 60, minus one minute, and unreadable. The hour's end is excluded,
  // and NaN fails both comparisons.
  const times = ["2026-01-01T10:59:00Z", "2026-01-01T11:00:00Z", "2026-01-01T09:59:00Z", "soon"];
  expect(times.map(offer)).toEqual([true, false, false, false]);
  expect(hostMatchesPasskeyRpId("App.Example.com", "example.com")).toBe(true);
  // Ends with the same letters, but without the dot that marks a subdomain.
  expect(hostMatchesPasskeyRpId("badexample.com", "example.com")).toBe(false);
});

test.each([
  ["/app/board", "board"],
  ["/app/g/1", "chat"],
  ["/app/artifacts/1", "artifacts"],
  ["/integrations/setup", "integrations"],
  ["/settings", undefined],
])("a visit to %s counts as %s", (path, screen) => {
  expect(analyticsScreen(path)).toBe(screen);
});
