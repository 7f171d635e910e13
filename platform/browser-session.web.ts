import type { OpenBrowserSession } from "./browser-session.ts";

export type * from "./browser-session.ts";

/** The way back leads to the phone's app alone. */
export const openBrowserSession: OpenBrowserSession = async () => ({ type: "locked" });
