import type { ComputerStatus, ScreenConnection } from "#contract/computers/computer.ts";
import { withAbort } from "../net/cancellation.ts";

const capabilityPath = /^\/novnc\/session\/(?:view|control|armed)\/(\d+)\./;

/** When the address of a screen stops working, in milliseconds since the epoch. */
export function screenCapabilityExpiresAt(url: string): number | null {
  try {
    // The base only lets a relative address parse, and is never contacted.
    const { pathname } = new URL(url, "https://screen.invalid");
    const expiry = Number(capabilityPath.exec(pathname)?.[1]);
    return Number.isSafeInteger(expiry) ? expiry : null;
  } catch {
    return null;
  }
}

type Control = Pick<
  ComputerStatus,
  "botId" | "state" | "controlHolder" | "controlBotId" | "controlSessionId" | "controlExpiresAt"
>;

export interface ScreenReadiness {
  computer: Control | null | undefined;
  connection: ScreenConnection | null | undefined;
  /** The page has reported "connected". */
  connected: boolean;
  /** The full-screen view is open, without an error, and the app is in the foreground. */
  currentFrame: boolean;
  /** The page's report is about the address that is loaded now. */
  currentEpoch: boolean;
  reportedMode: string | null | undefined;
  now?: number;
}

/** Whether keys may go to the remote desktop: page, address and server agree on one takeover. */
export function interactiveScreenReady(screen: ScreenReadiness): boolean {
  const { computer, connection, now = Date.now() } = screen;
  if (!computer || !connection) return false;
  return (
    screen.connected &&
    screen.currentFrame &&
    screen.currentEpoch &&
    screen.reportedMode === "control" &&
    connection.mode === "control" &&
    computer.state === "running" &&
    computer.controlHolder === "user" &&
    computer.controlBotId === connection.botId &&
    computer.botId === connection.botId &&
    Boolean(computer.controlSessionId) &&
    computer.controlSessionId === connection.controlSessionId &&
    Date.parse(computer.controlExpiresAt ?? "") > now
  );
}

/** Bounds one request for the screen's address, also when `read` ignores its signal. */
export async function readScreenWithin<Value>(
  read: (signal: AbortSignal) => Promise<Value>,
  timeoutMs: number,
  signal?: AbortSignal,
): Promise<Value> {
  const cancelled = new Error("Screen request cancelled");
  if (signal?.aborted) throw cancelled;
  const request = new AbortController();
  const cancel = () => request.abort(cancelled);
  signal?.addEventListener("abort", cancel, { once: true });
  const timer = setTimeout(() => request.abort(new Error("Screen request timed out")), timeoutMs);
  try {
    return await withAbort(read(request.signal), request.signal);
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener("abort", cancel);
  }
}
