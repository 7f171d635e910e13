/*
 * Runs one mounted hook through changes of space and session. The wrapper feeds `isOpen` to the
 * context, so the same component can be covered without being mounted anew, and what it kept from
 * before is put to the test.
 */
import { act, renderHook } from "@testing-library/react";
import { createElement, type ReactNode } from "react";
import { afterEach, beforeEach, expect, test } from "vitest";
import { saveSessionToken } from "#client/session/session.ts";
import { clearSpace, selectSpace } from "#client/session/space.ts";
import { ScreenOpenContext } from "./leaving.ts";
import { useSession } from "./use-session.ts";

beforeEach(() => selectSpace("home"));
afterEach(clearSpace);

test("a screen hears of another space, but keeps its own while another screen covers it", async () => {
  let isOpen = true;
  const wrapper = ({ children }: { children: ReactNode }) =>
    createElement(ScreenOpenContext, { value: isOpen }, children);
  const { result, rerender } = renderHook(() => useSession().selectionId, { wrapper });
  await act(() => selectSpace("work"));
  expect(result.current).toBe("work");

  // The wrapper reads this variable as it renders, so nothing changes before `rerender`.
  isOpen = false;
  rerender();
  await act(() => selectSpace("home"));
  expect(result.current).toBe("work");
  // A new token starts another session, so the kept note no longer matches and the current one is
  // returned, though the screen is still covered.
  await act(() => saveSessionToken("another person's"));
  expect(result.current).toBe("home");
});
