/*
 * Checks the pure decisions behind a chat's space: what its route asks for, whether a switch held,
 * and what changes with the focus.
 */
import { expect, test } from "vitest";
import {
  threadRouteSpaceOnFocus,
  threadSpaceRequest,
  threadSpaceSwitchResult,
} from "./thread-space.ts";

// A list of one counts as its entry, and text is trimmed, so [" here "] matches "here". Blank text
// or two entries name no single space.
test.each([
  [undefined, { action: "show" }],
  ["here", { action: "show" }],
  [[" here "], { action: "show" }],
  ["there", { action: "switch", spaceId: "there" }],
  [" ", { action: "unavailable" }],
  [["here", "there"], { action: "unavailable" }],
])("a chat of space %j", (spaceId, request) => {
  expect(threadSpaceRequest(spaceId, "here")).toEqual(request);
});

test("a switch that another selection overtook has failed", () => {
  expect(threadSpaceSwitchResult("a", true, "a")).toBe("ready");
  expect(threadSpaceSwitchResult("a", true, "b")).toBe("failed");
  expect(threadSpaceSwitchResult("a", false, "a")).toBe("failed");
});

test("a screen takes the selected space when it comes back, not while it is away", () => {
  const away = {
    focused: false,
    appliedFocus: true,
    activeSpaceId: "a",
    liveSpaceId: "b",
    switchFailed: true,
  };
  const left = threadRouteSpaceOnFocus(away);
  // Leaving only clears `appliedFocus`; space "a" and the failed switch stay until the return.
  expect(left).toEqual({ ...away, appliedFocus: false });
  const back = threadRouteSpaceOnFocus({ ...left, focused: true });
  expect(back).toMatchObject({ activeSpaceId: "b", appliedFocus: true, switchFailed: false });
  // With the focus already applied, the very same object comes back, not an equal copy.
  expect(threadRouteSpaceOnFocus(back)).toBe(back);
});
