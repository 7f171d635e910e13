/*
 * Reports the newest failure that the update log holds for the server in use. A stored window
 * remembers one server origin, the time from which failures concern it and the latest one
 * reported. The report opens or reuses that window, filters the log by it and moves the mark on
 * only once the crash client has flushed. If that fails or is aborted, the entry stays due for a
 * later call.
 */
import type { CrashClient } from "#platform/runtime/crash-client.ts";
import type { AppUpdates } from "#platform/runtime/updates.ts";
import { parseJsonObject } from "#shared/text/json-object.ts";
import { truncatePlainText } from "#shared/text/plain-text.ts";
import { selectedServerOrigin, type StoreNow } from "./monitored-server.ts";
import { scrubMonitoringText } from "./scrub.ts";

const KEY = "velmorix.expo-error-window";
const MAX_LENGTH = 1024;
const MAX_LOG_AGE_MS = 3_600_000;

/** Which failures of updates concern a server: those since it was chosen that it hasn't heard of. */
export interface UpdateErrorWindow {
  server: string;
  since: number;
  /** 0 for none. */
  reportedThrough: number;
}

function readWindow(store: StoreNow): UpdateErrorWindow | undefined {
  const text = store.readNow(KEY);
  if (!text || text.length > MAX_LENGTH) return undefined;
  const { server, since, reportedThrough } = parseJsonObject(text) ?? {};
  // Number.isFinite converts nothing, so a stored "5" makes the window invalid. It doesn't narrow
  // the type either, hence the Number calls below.
  const isWhole =
    typeof server === "string" && Number.isFinite(since) && Number.isFinite(reportedThrough);
  return isWhole
    ? { server, since: Number(since), reportedThrough: Number(reportedThrough) }
    : undefined;
}

export function startUpdateErrorWindow(
  store: StoreNow | undefined,
  apiBase?: string,
): UpdateErrorWindow | undefined {
  if (!store) return undefined;
  try {
    const server = apiBase === undefined ? selectedServerOrigin(store) : new URL(apiBase).origin;
    const stored = readWindow(store);
    // The same origin keeps its start and its mark. Another one overwrites them, so going from one
    // server to a second and back starts afresh, and failures logged before the return no longer
    // count.
    if (stored?.server === server) return stored;
    const opened = { server, since: Date.now(), reportedThrough: 0 };
    store.writeNow(KEY, JSON.stringify(opened));
    return opened;
  } catch {
    return undefined;
  }
}

export function markUpdateErrorReported(
  timestamp: number,
  store: StoreNow | undefined,
  apiBase: string,
): void {
  try {
    const stored = store && readWindow(store);
    if (!stored || stored.server !== new URL(apiBase).origin) return;
    // The mark never moves back: at 1500, a late call with 1200 leaves it at 1500.
    const reportedThrough = Math.max(stored.reportedThrough, timestamp);
    store.writeNow(KEY, JSON.stringify({ ...stored, reportedThrough }));
  } catch {} // It is then reported once more.
}

/** A version whose code failed at its start was replaced before it could report anything itself. */
export async function reportNewestUpdateError(
  apiBase: string,
  store: StoreNow | undefined,
  crashClient: CrashClient,
  updates: AppUpdates,
  signal: AbortSignal,
): Promise<void> {
  // Without a window there is no way to remember what was reported, so nothing is sent.
  const window = startUpdateErrorWindow(store, apiBase);
  if (!window) return;
  const log = await updates.readLog(MAX_LOG_AGE_MS);
  if (signal.aborted) return;
  // The start is inclusive and the mark is not: with 1000 and 1500, entries at 1200 and 1500 are
  // skipped and one at 1501 is taken. Older matches are never sent once the newest is marked,
  // because they then lie behind the mark.
  const [newest] = log
    .filter(
      ({ code, level, timestamp }) =>
        code === "JSRuntimeError" &&
        (level === "error" || level === "fatal") &&
        timestamp >= window.since &&
        timestamp > window.reportedThrough,
    )
    .toSorted((a, b) => b.timestamp - a.timestamp);
  if (!newest) return;

  // Scrubbed first: a secret that is cut in half is no longer recognised.
  const error = new Error(truncatePlainText(scrubMonitoringText(newest.message), 8192));
  error.name = "ExpoStartupError";
  crashClient.capture(error, {
    fatalBy: "expo.error_recovery",
    tags: {
      operation: "mobile.startup",
      surface: "mobile",
      "startup.previous_launch": "true",
    },
  });
  // Marking before the flush has succeeded would lose the failure for good if the report didn't
  // get out.
  if ((await crashClient.flush()) && !signal.aborted) {
    markUpdateErrorReported(newest.timestamp, store, apiBase);
  }
}
