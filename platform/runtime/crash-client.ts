import * as Sentry from "@sentry/react-native";
import { Platform } from "react-native";

export type CrashEvent = Sentry.ErrorEvent;

export interface CrashClientOptions {
  /** Where reports go, with the key that lets them in. */
  address: string;
  environment: string | undefined;
  /** Sees each report, and what was thrown, before it leaves. Null keeps it here. */
  filter: (event: CrashEvent, thrown: unknown) => CrashEvent | null;
}

export interface CrashReport {
  tags: Readonly<Record<string, string>>;
  /** How the error came here, for one that nobody caught and that ended the app. */
  fatalBy?: string;
  /** For an error of another build than this one. */
  release?: string | undefined;
  dist?: string | undefined;
}

/** Load it on demand: it is large, and a server may not want reports. One runs at a time. */
export interface CrashClient {
  platform: string;
  start(options: CrashClientOptions): void;
  capture(error: unknown, report: CrashReport): void;
  setTags(tags: Readonly<Record<string, string>>): void;
  setUser(id: string | null): void;
  /** Resolves with whether everything has left. */
  flush(): Promise<boolean>;
  close(): Promise<void>;
}

/** All others collect what the person did or what device they have. */
const integrations = new Set([
  "ReactNativeErrorHandlers",
  "GlobalHandlers", // a browser's error handlers
  "NativeLinkedErrors",
  "LinkedErrors",
  "Dedupe",
  "InboundFilters",
  "EventFilters",
  "Release",
  "ReactNativeInfo",
  "RewriteFrames",
  "DebugMeta",
  "SdkInfo",
  "EventOrigin",
]);

export const crashClient: CrashClient = {
  platform: Platform.OS,
  start: ({ address, environment, filter }) =>
    Sentry.init({
      dsn: address,
      ...(environment && { environment }),
      // Crashes of the native layer never come here: that layer sends them to the same address,
      // the person's own server, without this filter.
      beforeSend: (event, hint) => filter(event, hint.originalException),
      integrations: (defaults) => defaults.filter(({ name }) => integrations.has(name)),
      sendDefaultPii: false,
      enableLogs: false,
      enableAutoSessionTracking: false,
      enableAutoPerformanceTracing: false,
      maxBreadcrumbs: 0,
      beforeBreadcrumb: () => null,
      attachScreenshot: false,
      attachViewHierarchy: false,
      enableNativeNagger: false,
    }),
  capture(error, { tags, fatalBy, release, dist }) {
    Sentry.captureException(error, {
      ...(fatalBy && { mechanism: { type: fatalBy, handled: false } }),
      captureContext: {
        tags,
        ...(fatalBy && { level: "fatal" }),
        // By these names the client lets one event have a release of its own.
        extra: { __sentry_release: release, __sentry_dist: dist },
      },
    });
  },
  setTags: (tags) => Sentry.setTags(tags),
  setUser: (id) => Sentry.setUser(id === null ? null : { id, ip_address: null }),
  flush: () => Sentry.flush(),
  close: () => Sentry.close(),
};
