import type { Splash } from "./splash.ts";

export type * from "./splash.ts";

/** It stands in public/index.html, so that it is seen while the app's script is on its way. */
export const splash: Splash = {
  keep: async () => {},
  hide: async () => globalThis.document?.querySelector("#splash")?.remove(),
};
