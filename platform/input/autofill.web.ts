import type * as phone from "./autofill.ts";

/** Chromium ignores "off" on a masked field, and fills in the password that it keeps for the page. */
export const noStoredPassword: typeof phone.noStoredPassword = "new-password";
