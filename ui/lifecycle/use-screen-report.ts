/*
 * Reports the current screen to the service after checking for a session token, and drops failures
 * silently.
 */
import { useEffect } from "react";
import { rpc } from "#client/api/rpc.ts";
import { loadSessionToken } from "#client/session/session.ts";
import type { AnalyticsScreen } from "#contract/account/analytics.ts";

/** Tells the service which screen signed-in people look at, once for each change. */
export function useScreenReport(screen: AnalyticsScreen | undefined): void {
  useEffect(() => {
    if (!screen) return undefined;
    const left = new AbortController();
    report(screen, left.signal).catch(() => {});
    return () => left.abort();
  }, [screen]);
}

async function report(screen: AnalyticsScreen, left: AbortSignal) {
  const isSignedIn = (await loadSessionToken()) !== "";
  // The screen may have changed while the token was read. Once the request is sent, leaving no
  // longer stops it, as `rpc` isn't given the signal.
  if (!isSignedIn || left.aborted) return;
  await rpc("analytics/screen", { screen, surface: "android" }, { skipSpaceAuthRecovery: true });
}
