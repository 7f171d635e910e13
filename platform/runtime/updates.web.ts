import type { AppUpdates } from "./updates.ts";

export type * from "./updates.ts";

/** A page is as new as its last load, so that only loading it again can bring something newer. */
export const appUpdates: AppUpdates = {
  isEnabled: true,
  runningId: null,
  createdAt: null,
  channel: null,
  check: async () => true,
  fetch: async () => {},
  reload: async () => globalThis.location?.reload(),
  readLog: async () => [],
};
