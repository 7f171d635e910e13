import { z } from "zod";
import { isRecord } from "../record.ts";

/** How the signed-in account can prove itself, to change its password or to delete itself. */
export const accountSecuritySchema = z.object({
  hasPassword: z.boolean(),
  /** Absent counts as offered. */
  passwordChangeEnabled: z.boolean().optional(),
  /** A single sign-on recent enough to count as confirmed. */
  freshOidcAuth: z.boolean(),
  ssoLinked: z.boolean(),
  /** Deleting the account can be confirmed with a code sent by e-mail. */
  emailDeletion: z.boolean(),
  sso: z.object({ name: z.string().min(1) }).nullable(),
});
export type AccountSecurity = z.infer<typeof accountSecuritySchema>;

/** For servers that have no such endpoint and answer 404. */
export const legacyAccountSecurity: AccountSecurity = {
  hasPassword: true,
  passwordChangeEnabled: true,
  freshOidcAuth: false,
  ssoLinked: false,
  emailDeletion: false,
  sso: null,
};

/** The code of the error with which a server refuses an action until the user has confirmed it. */
export const IDENTITY_CONFIRMATION_REQUIRED = "IDENTITY_CONFIRMATION_REQUIRED";

export function isIdentityConfirmationRequired(error: unknown): boolean {
  return isRecord(error) && error.code === IDENTITY_CONFIRMATION_REQUIRED;
}

/** Asks for one confirmation at most: a second refusal goes to the caller. */
export async function runWithIdentityConfirmation<Result>(
  action: () => Result | Promise<Result>,
  confirm: () => boolean | Promise<boolean>,
): Promise<Result> {
  try {
    return await action();
  } catch (error) {
    if (!isIdentityConfirmationRequired(error) || !(await confirm())) throw error;
  }
  return action();
}
