import type * as Phone from "./loaded-here.ts";

export const wasLoadedHere: typeof Phone.wasLoadedHere = () =>
  performance.getEntriesByType("navigation")[0]?.name === location.href;
