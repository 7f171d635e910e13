/*
 * Checks the rules of the sign-in form without rendering it: labels, issues, titles, pasted codes
 * and default names. Each row of the table makes one plan, which then goes to both submitLabel and
 * formIssue, since both depend on its usesCode.
 */
import { expect, test } from "vitest";
import type { AuthCapabilities } from "#contract/account/sign-in.ts";
import { t } from "#i18n/t.ts";
import { codeDigits } from "../forms/code-digits.ts";
import {
  formIssue,
  newAccountName,
  planSignIn,
  type SignInMode,
  signInTitle,
  submitLabel,
} from "./sign-in-form.ts";

const withCodes: AuthCapabilities = {
  sso: null,
  passwordAuth: true,
  passwordReset: true,
  resetUrl: null,
  emailCode: true,
};
const withoutCodes = { ...withCodes, emailCode: false };
const withInvites = { ...withCodes, inviteRequired: true };

// The last two columns are the expected label and issue. With invites, signing up rules out codes,
// so an empty password gives "Sign up" and "Enter a password", while signing in with the same
// options still gives "Continue".
test.for<[AuthCapabilities, SignInMode, string, boolean, string, string | undefined]>([
  [withCodes, "in", "", false, "Continue", undefined],
  [withCodes, "in", "secret", false, "Sign in", undefined],
  [withCodes, "up", "", true, "Continue", undefined],
  [withCodes, "forgot", "", false, "Send reset link", undefined],
  [withoutCodes, "in", "", false, "Sign in", "Enter a password"],
  [withInvites, "up", "", false, "Sign up", "Enter a password"],
  [withInvites, "in", "", false, "Continue", undefined],
])(
  "%o in mode %s with the password '%s'",
  ([options, mode, password, isCodeSent, label, issue]) => {
    const plan = planSignIn(options, { mode, password, isCodeSent });
    expect(submitLabel(mode, plan.usesCode, t)).toBe(label);
    expect(plan.entersCode).toBe(isCodeSent);
    expect(formIssue({ mode, password, email: "ada@example.com" }, plan)?.text).toBe(issue);
    // The address is reported first, even in the rows where the password is missing too.
    expect(formIssue({ mode, password, email: "ada@example" }, plan)).toEqual({
      field: "email",
      text: "Enter a valid email",
    });
  },
);

test("the title says where the person is, and where to look", () => {
  expect(signInTitle("up", false, t)).toBe("Sign up for Velmorix");
  expect(signInTitle("up", true, t)).toBe("Check your email");
});

test("a pasted code is read however it is written", () => {
  expect(codeDigits(" 123-456 ")).toBe("123456");
  // Seven digits are cut to six, so the 7 is lost.
  expect(codeDigits("12 34 567")).toBe("123456");
});

test("a new account is named after its address when nothing better is known", () => {
  expect(newAccountName({ name: " Ada ", email: "a@b.c" })).toBe("Ada");
  // A name of spaces counts as none, and the address is trimmed before the part ahead of the @ is
  // taken.
  expect(newAccountName({ name: " ", email: " lovelace@b.c" })).toBe("lovelace");
});
