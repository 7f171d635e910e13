/*
 * Runs the hook against a test service to check when the apps are requested and that they come
 * back after another space was selected in between.
 */
import { act, renderHook, waitFor } from "@testing-library/react";
import { createElement, type ReactNode } from "react";
import { expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { selectSpace } from "#client/session/space.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { ScreenOpenContext } from "#ui/hooks/leaving.ts";
import { useToolApps } from "./use-tool-apps.ts";

const service = serviceForEachTest({ upTo: "space" });

test("the apps load once for all who need them, and only then", async () => {
  const calls = vi.spyOn(globalThis, "fetch");
  // Two uses in one render need the apps at the same moment, yet must share a single request.
  // Starting disabled shows that nothing loads before it is needed.
  const { result, rerender } = renderHook(
    (enabled) => [useToolApps(enabled), useToolApps(enabled)],
    {
      initialProps: false,
    },
  );
  expect(result.current).toEqual([[], []]);
  rerender(true);
  await waitFor(() => expect(result.current[1]?.map(({ name }) => name)).toContain("Calendar"));
  expect(calls).toHaveBeenCalledOnce();
  calls.mockRestore();
});

test("a chat names its tools again after a chat of another space has covered it", async () => {
  let isOpen = true;
  // Reads isOpen at each render, so a change of the variable takes effect only with the next
  // rerender.
  const wrapper = ({ children }: { children: ReactNode }) =>
    createElement(ScreenOpenContext, { value: isOpen }, children);
  const covered = renderHook(() => useToolApps(true), { wrapper });
  await waitFor(() => expect(covered.result.current).not.toEqual([]));

  isOpen = false;
  covered.rerender();
  const { id } = await rpc("spaces/create", { name: "Work" });
  // The other space's apps displace those of the first, so the covered chat has to load its own
  // again.
  await act(() => selectSpace(id));
  const other = renderHook(() => useToolApps(true));
  await waitFor(() => expect(other.result.current).not.toEqual([]));
  other.unmount();

  await act(() => selectSpace(service.spaceId)); // a chat is shown again only in its own space
  isOpen = true;
  // This hook was never unmounted, so its effect must notice the return by itself.
  covered.rerender();
  await waitFor(() => expect(covered.result.current).not.toEqual([]));
});
