// Browsers lack nothing that the app uses.
export type * from "./engine-gaps.ts";
