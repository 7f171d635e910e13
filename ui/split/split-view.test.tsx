/*
 * Follows the inbox width from storage through the preference to the hook. The steps share one
 * module-level preference, so their order matters: loading has to be tested before the first
 * choice.
 */
import { act, renderHook } from "@testing-library/react";
import { expect, test } from "vitest";
import { secureStore } from "#platform/device/secure-store.ts";
import { chooseInboxWidth, loadInboxWidth, useSplitView } from "./split-view.ts";

/**
 * Each call mounts a fresh hook, yet the width carries over because it isn't kept in the
 * component.
 */
async function inboxWidthAfter(change: () => unknown) {
  const { result } = renderHook(useSplitView);
  await act(async () => change());
  return result.current.inboxWidth;
}

test("the stored width counts until another one is chosen", async () => {
  Object.defineProperty(document.documentElement, "clientWidth", { value: 1000 });
  act(() => void window.dispatchEvent(new Event("resize")));
  const usual = await inboxWidthAfter(() => {});
  for (const stored of ["abc", "0", "-5", ""]) {
    await secureStore.write("velmorix.inbox-width", stored);
    expect(await inboxWidthAfter(loadInboxWidth)).toBe(usual);
  }
  await secureStore.write("velmorix.inbox-width", "301");
  expect(await inboxWidthAfter(loadInboxWidth)).toBe(301);

  expect(await inboxWidthAfter(() => chooseInboxWidth(322.4))).toBe(322);
  expect(await secureStore.read("velmorix.inbox-width")).toBe("322");
  // Storage now says 250, but the 322 chosen in this run wins over a later load.
  await secureStore.write("velmorix.inbox-width", "250");
  expect(await inboxWidthAfter(loadInboxWidth)).toBe(322);
});
