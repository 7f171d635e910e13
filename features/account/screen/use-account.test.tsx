/*
 * Checks, with fake time, how much of the account screen can be shown when requests get no answer,
 * depending on whether the server was already known to be out of reach.
 */
import { act, renderHook } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { noteServerReachable } from "#client/api/reachability.ts";
import { answerRequests, noAnswer } from "#tests/network.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { useAccount } from "./use-account.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));

serviceForEachTest({ upTo: "session" });

/** What there is shortly after the second for which the page is held back. */
async function openAccount() {
  const { result, unmount } = renderHook(() => useAccount({ isUsageFirst: false }));
  await act(() => vi.advanceTimersByTimeAsync(900));
  expect(result.current.shownParts).toBe(0);
  await act(() => vi.advanceTimersByTimeAsync(200));
  unmount();
  // After unmounting, the hook's last result can still be read.
  return result.current;
}

test("a server that was out of reach before keeps nobody from signing out", async () => {
  answerRequests(noAnswer);
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  // Being overdue frees only the first part. The others still wait, and nothing has failed yet.
  expect(await openAccount()).toMatchObject({ shownParts: 1, approvals: { loadError: null } });
  // Now the second opening shows all four parts, with the failure in place of the approvals.
  noteServerReachable(false);
  expect(await openAccount()).toMatchObject({
    shownParts: 4,
    approvals: { loadError: "Could not reach the server" },
  });
});
