import { renderHook, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { serviceForEachTest } from "#tests/service.ts";
import { useToolApps } from "./use-tool-apps.ts";

serviceForEachTest({ upTo: "space" });

test("the apps load once for all who need them, and only then", async () => {
  const calls = vi.spyOn(globalThis, "fetch");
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
