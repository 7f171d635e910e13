import type * as Phone from "./loaded-at.ts";

export const wasLoadedAt: typeof Phone.wasLoadedAt = (part) =>
  performance.getEntriesByType("navigation")[0]?.name.includes(part) === true;
