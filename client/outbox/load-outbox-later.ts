import { atRest } from "#platform/runtime/at-rest.ts";
import { subscribeServerReachable } from "../api/reachability.ts";
import type { OpenModelSettings } from "./retry-triggers.ts";

/** The first screen is drawn before. */
const START_AFTER_MS = 1000;

/**
 * Fetches what delivers waiting messages, which nobody needs before the first screen stands, and
 * starts it. Returns what stops it.
 */
export function startDelivery(open: OpenModelSettings): () => void {
  let isStopped = false;
  let stop: (() => void) | undefined;

  async function start() {
    const { startUnsentSends } = await import("./retry-triggers.ts");
    if (!isStopped) stop ??= startUnsentSends(open);
  }
  // The messages stay where they are, and the next change of the connection tries again.
  const tryToStart = () => void start().catch(() => {});

  void atRest(START_AFTER_MS).then(tryToStart);
  const stopWatching = subscribeServerReachable(() => {
    if (!stop) tryToStart();
  });
  return () => {
    isStopped = true;
    stopWatching();
    stop?.();
  };
}
