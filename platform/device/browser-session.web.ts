import type { OpenBrowserSession } from "./browser-session.ts";

export type * from "./browser-session.ts";

/** A browser has none: the way back leads to the phone's app alone. */
export const openBrowserSession: OpenBrowserSession = async () => {
  throw new Error("No way back from the sign-in page");
};

export const hasBrowserSession: boolean = false;
