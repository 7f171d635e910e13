import type { Splash } from "./splash.ts";

export type * from "./splash.ts";

export const splash: Splash = { keep: async () => {}, hide: async () => {} };
