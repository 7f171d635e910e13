import type { CrashClient, CrashClientOptions } from "#platform/runtime/crash-client.ts";
import type { AppUpdates } from "#platform/runtime/updates.ts";
import { abortableDelay, requestDeadline } from "#shared/net/cancellation.ts";
import { isAbandonedRequest, isConnectionFailure } from "#shared/net/failures.ts";
import { createClientErrorReporter } from "./error-queue.ts";
import { nativeMonitoringDsn, readMonitoringConfig } from "./monitored-server.ts";
import { errorStore, forgetError, pendingError } from "./pending-error.ts";
import { sanitizeMonitoringEvent } from "./scrub.ts";
import { reportNewestUpdateError, startUpdateErrorWindow } from "./update-errors.ts";

export type MonitoredOperation =
  | "mobile.startup"
  | "react.render"
  | "rpc.transport"
  | "voice.turn"
  | "voice.microphone";

type Headers = Readonly<Record<string, string>>;

const CONFIG_TIMEOUT_MS = 8000;
const FLUSH_TIMEOUT_MS = 2000;

/** What one server wants to be told, of one person. It holds until its signal aborts. */
interface Configuration {
  key: string;
  apiBase: string;
  headers: Headers;
  controller: AbortController;
  /** The server has answered, and its answer is in force. */
  isDone: boolean;
}

const reporter = createClientErrorReporter();
let client: CrashClient | undefined;
let configuration: Configuration | undefined;
/** One after another: there can be only one crash client. */
let configuring: Promise<void> | undefined;
let closing: Promise<unknown> = Promise.resolve();
/** Wakes an error that waits for a client before it ends the app. */
let endWait: (() => void) | undefined;

/** Waits for a crash client when there is none yet. Failures of the network are no faults of ours. */
export function reportMobileError(
  error: unknown,
  operation: MonitoredOperation,
  tags: Readonly<Record<string, string>> = {},
): void {
  if (operation === "rpc.transport" && isConnectionFailure(error)) return;
  reporter.capture(error, operation, tags);
}

/** While one runs, it reports by itself what nobody caught. */
export const hasCrashClient = (): boolean => client !== undefined;

/**
 * Asks a server whether and as whom to report to it. Call it freely: the same question is asked
 * again only when it was not answered. Never fails.
 */
export function configureMobileMonitoring(
  apiBase: string,
  headers: Headers = {},
  fetchFn: typeof fetch = fetch,
): Promise<void> {
  startUpdateErrorWindow(errorStore(), apiBase);
  const key = keyOf(apiBase, headers);
  const before = configuration;
  if (before?.key === key && (before.isDone || configuring)) {
    return configuring ?? Promise.resolve();
  }
  if (before) {
    // What happened before the person was known belongs to the same server.
    const isSameServer = before.key === key || before.key === keyOf(apiBase, {});
    if (!isSameServer) forgetError();
    // A configuration that was in force no longer takes reports. Let them wait for the next one.
    if (before.isDone || !isSameServer) reporter.reset();
    before.controller.abort();
  }
  const own = { key, apiBase, headers, controller: new AbortController(), isDone: false };
  configuration = own;
  const earlier = configuring ?? Promise.resolve();
  const run = earlier
    .then(() => configure(own, fetchFn))
    .catch(() => {})
    .finally(() => {
      if (configuring === run) configuring = undefined;
    });
  configuring = run;
  return run;
}

const keyOf = (apiBase: string, headers: Headers) => JSON.stringify([apiBase, headers]);

/** Drops all that belongs to the server and the person of until now. */
export function resetMobileMonitoring(): void {
  configuration?.controller.abort();
  configuration = undefined;
  forgetError();
  reporter.reset();
  closeClient();
}

function closeClient() {
  if (!client) return;
  client.setUser(null);
  closing = Promise.all([closing, client.close()]).catch(() => {});
  client = undefined;
}

async function configure(own: Configuration, fetchFn: typeof fetch) {
  const { apiBase, headers, controller } = own;
  const { signal } = controller;
  closeClient();
  await closing;
  if (signal.aborted) return;
  const deadline = requestDeadline(CONFIG_TIMEOUT_MS, "Request timed out", signal);
  const config = await readMonitoringConfig(apiBase, headers, fetchFn, deadline.signal).finally(
    deadline.dispose,
  );
  if (!config || signal.aborted) return;
  const { dsn, environment, userId } = config;
  if (!dsn) {
    own.isDone = true;
    reporter.install();
    forgetError();
    endWait?.();
    return;
  }
  const [{ crashClient }, { appUpdates }] = await Promise.all([
    import("#platform/runtime/crash-client.ts"),
    import("#platform/runtime/updates.ts"),
  ]);
  if (signal.aborted) return;
  const address = nativeMonitoringDsn(apiBase, dsn, "mobile");
  const filter = eventFilter(crashClient.platform, userId, signal);
  crashClient.start({ address, environment, filter });
  client = crashClient;
  own.isDone = true;
  crashClient.setTags({ surface: "mobile", "mobile.platform": crashClient.platform });
  crashClient.setUser(userId ?? null);
  await reportWaiting(own, crashClient, appUpdates);
}

/** The last look at a report before it leaves. */
function eventFilter(
  platform: string,
  userId: string | undefined,
  signal: AbortSignal,
): CrashClientOptions["filter"] {
  return (event, thrown) => {
    if (signal.aborted || (event.level !== "fatal" && isAbandonedRequest(thrown))) return null;
    event.tags = { ...event.tags, "mobile.platform": platform };
    // Someone else may have been signed in then.
    const isOfLastLaunch = event.tags["startup.previous_launch"] === "true";
    return sanitizeMonitoringEvent(event, isOfLastLaunch ? undefined : userId);
  };
}

async function reportWaiting(own: Configuration, crashClient: CrashClient, updates: AppUpdates) {
  const { signal } = own.controller;
  reporter.install({
    capture(error, operation, tags) {
      if (signal.aborted) return;
      crashClient.capture(error, { tags: { ...tags, operation, surface: "mobile" } });
    },
  });
  const fatal = pendingError();
  if (fatal) {
    crashClient.capture(fatal.error, {
      fatalBy: "onerror",
      tags: {
        operation: "mobile.startup",
        surface: "mobile",
        ...(fatal.previous && { "startup.previous_launch": "true" }),
      },
      ...fatal.previous,
    });
  }
  if (endWait) endWait();
  else if (fatal) void flushStartupError();

  if (updates.channel !== "diagnostic") return;
  const reported = reportNewestUpdateError(own.apiBase, errorStore(), crashClient, updates, signal);
  await Promise.race([reported, abortableDelay(FLUSH_TIMEOUT_MS, signal)]);
}

/** Gives the error that ends the app a moment to leave. Else the next launch reports it. */
export async function flushStartupError(): Promise<void> {
  const controller = new AbortController();
  const timeout = abortableDelay(FLUSH_TIMEOUT_MS, controller.signal);
  await Promise.race([sendPendingError().catch(() => {}), timeout]);
  controller.abort();
  endWait = undefined;
}

async function sendPendingError() {
  if (!client) await new Promise<void>((resolve) => (endWait = resolve));
  const sender = client;
  const before = configuration;
  if (!sender || !(await sender.flush())) return;
  // Another configuration would have kept the report from leaving.
  if (client === sender && configuration === before) forgetError();
}
