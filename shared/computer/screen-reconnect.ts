import { abortableDelay, requestDeadline, withAbort } from "../net/cancellation.ts";

export const SCREEN_PAGE_STATES = [
  "loading",
  "connecting",
  "connected",
  "failed",
  "disconnected",
] as const;
export type ScreenPageState = (typeof SCREEN_PAGE_STATES)[number];

/** The pause after a lost connection, before the first probe. */
export const SCREEN_RECONNECT_DELAY_MS = 1000;
/** Within this time a screen reconnects by itself only once. */
export const SCREEN_RECONNECT_EVERY_MS = 30_000;
export const SCREEN_RECONNECT_PROBE_MS = 1000;
export const SCREEN_RECONNECT_WAIT_MS = 15_000;
export const SCREEN_PROBE_PARAM = "tovela_probe";

export function screenProbeUrl(url: string): string {
  const [address = "", ...fragment] = url.split("#");
  const probe = `${address}${address.includes("?") ? "&" : "?"}${SCREEN_PROBE_PARAM}=1`;
  return [probe, ...fragment].join("#");
}

export interface ScreenReconnect {
  /** For whenever the web view starts to load a page. */
  loaded: () => void;
  report: (state: ScreenPageState, now?: number) => "none" | "reconnect" | "error";
}

/** A page that never connected, or that keeps dropping, is an error and not reloaded for ever. */
export function createScreenReconnect(): ScreenReconnect {
  let wasConnected = false;
  let reconnectedAt = -Infinity;
  return {
    loaded() {
      wasConnected = false;
    },
    report(state, now = Date.now()) {
      if (state === "connected") wasConnected = true;
      if (state !== "failed" && state !== "disconnected") return "none";
      if (!wasConnected || now - reconnectedAt < SCREEN_RECONNECT_EVERY_MS) return "error";
      wasConnected = false;
      reconnectedAt = now;
      return "reconnect";
    },
  };
}

/** For a client that shows several screens at once. */
export function createScreenReconnects(): { for: (key: string) => ScreenReconnect } {
  const policies = new Map<string, ScreenReconnect>();
  return {
    for(key) {
      const policy = policies.get(key) ?? createScreenReconnect();
      policies.set(key, policy);
      return policy;
    },
  };
}

/** Answers the page's HTTP status, 0 for a redirect, or null when no answer came. */
export type ScreenProbe = (signal: AbortSignal) => Promise<number | null>;

export interface ScreenWaitOptions {
  signal?: AbortSignal;
  sleep?: (milliseconds: number) => Promise<void>;
  now?: () => number;
}

async function probeWithin(probe: ScreenProbe, milliseconds: number, signal?: AbortSignal) {
  const deadline = requestDeadline(milliseconds, "Screen probe timed out", signal);
  try {
    return await withAbort(probe(deadline.signal), deadline.signal);
  } catch {
    return deadline.signal.aborted ? "timeout" : null;
  } finally {
    deadline.dispose();
  }
}

/** Waits until the page of a lost screen can be loaded again. Never rejects. */
export async function waitForScreenPage(
  probe: ScreenProbe,
  options: ScreenWaitOptions = {},
): Promise<"ready" | "refused" | "timeout" | "cancelled"> {
  const { signal, now = Date.now, sleep = (pause) => abortableDelay(pause, signal) } = options;
  const deadline = now() + SCREEN_RECONNECT_WAIT_MS;
  for (;;) {
    if (signal?.aborted) return "cancelled";
    const left = deadline - now();
    const status = left > 0 ? await probeWithin(probe, left, signal) : "timeout";
    if (signal?.aborted) return "cancelled";
    if (status === "timeout") return "timeout";
    if (status !== null && status >= 200 && status < 300) return "ready";
    if (status !== null && status !== 502 && status !== 503) return "refused";
    if (deadline - now() <= SCREEN_RECONNECT_PROBE_MS) return "timeout";
    await sleep(SCREEN_RECONNECT_PROBE_MS);
  }
}
