/** Why a server turns people away, in the words by which the interface finds its translations. */
export const SIGN_IN_REFUSALS = {
  INVALID_EMAIL_OR_PASSWORD: "Wrong email or password",
  INVALID_PASSWORD: "Wrong password",
  PASSWORD_TOO_SHORT: "Use 8 characters or more",
  USER_ALREADY_EXISTS: "That email already has an account.",
} as const;
