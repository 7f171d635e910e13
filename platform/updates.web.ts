import type { AppUpdates } from "./updates.ts";

export type * from "./updates.ts";

/** A page is as new as its last load. */
export const appUpdates: AppUpdates = {
  isEnabled: false,
  createdAt: null,
  channel: null,
  check: async () => false,
  fetch: async () => {},
  reload: async () => globalThis.location?.reload(),
  readLog: async () => [],
};
