import type { AppInfo } from "./app-info.ts";

export type * from "./app-info.ts";

/** A page has no build of its own, and gets no push. */
export const appInfo: AppInfo = {
  applicationId: null,
  nativeApplicationVersion: null,
  nativeBuildVersion: null,
  apiLevel: null,
  passkeyRpIds: [],
  pushProjectId: null,
};
