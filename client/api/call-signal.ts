import type { Deadline } from "#shared/net/cancellation.ts";
import { REQUEST_TIMEOUT_MS } from "./fetch-json.ts";

interface Limits {
  timeoutMs?: number | null;
  signal?: AbortSignal;
}

/** One signal for the time-out and for the caller's own, each with its reason. */
export function callSignal({ timeoutMs = REQUEST_TIMEOUT_MS, signal: outer }: Limits): Deadline {
  const controller = new AbortController();
  const cancel = () => controller.abort(outer?.reason ?? new Error("Request canceled"));
  if (outer?.aborted) cancel();
  else outer?.addEventListener("abort", cancel, { once: true });
  const timer = timeoutMs === null ? undefined : setTimeout(giveUp, timeoutMs);

  function giveUp() {
    // By this name everyone knows that the server didn't answer in time.
    controller.abort(Object.assign(new Error("Request timed out"), { name: "TimeoutError" }));
  }

  return {
    signal: controller.signal,
    dispose() {
      clearTimeout(timer);
      outer?.removeEventListener("abort", cancel);
    },
  };
}
