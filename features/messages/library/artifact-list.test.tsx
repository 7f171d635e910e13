import { act, renderHook, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { alerts, answerAlert } from "#tests/alerts.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { createArtifactPages } from "./artifact-pages.ts";
import { useArtifactList } from "./use-artifact-list.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));

const service = serviceForEachTest();
const procedure = "artifacts/listSpace";

async function open() {
  const view = renderHook((query: string) => useArtifactList(undefined, query), {
    initialProps: "",
  });
  await waitFor(() => expect(view.result.current.rows).toHaveLength(30));
  return view;
}

test("a search goes on through the pages, and waits after one has failed", async () => {
  const { result, rerender } = await open();
  await service.fault({ procedure, status: 500 });
  rerender(" NOTES of day 4 ");
  await waitFor(() => expect(result.current).toMatchObject({ looksFurther: true, more: "failed" }));
  act(() => result.current.loadMore());
  await waitFor(() => expect(result.current.rows).toMatchObject([{ name: "Notes of day 4" }]));
  rerender("hand luggage");
  expect(result.current.rows).toMatchObject([{ name: "Packing list" }]);
  rerender("no such thing");
  expect(result.current).toMatchObject({ rows: [], looksFurther: false });
});

test("deleting names the versions and removes them all; a failure keeps the row", async () => {
  const { result } = await open();
  const first = result.current.rows![0]!;
  const [, older] = await rpc("artifacts/listVersions", { familyId: first.id });
  await service.fault({ procedure: "artifacts/remove", status: 500 });
  act(() => result.current.remove(first));
  expect(alerts[0]?.message).toMatch("all 3 versions");
  await answerAlert('Delete "Lisbon budget"?', "Delete");
  await waitFor(() => expect(alerts[0]?.title).toBe("Could not delete this artifact"));
  expect(result.current.rows).toContain(first);

  alerts.shift();
  act(() => result.current.remove(first));
  await answerAlert('Delete "Lisbon budget"?', "Delete");
  await waitFor(() => expect(result.current.rows).not.toContain(first));
  await expect(rpc("artifacts/getById", { artifactId: older!.id })).rejects.toThrow("not found");
});

test("a failed refresh that overtook the first load shows an error; with rows it doesn't", async () => {
  const pages = createArtifactPages(undefined);
  await service.fault({ procedure, status: 503, times: 2 });
  await Promise.all([pages.refresh(), pages.refresh()]);
  expect(pages.read()).toMatchObject({ items: null, loadError: "Could not reach the server" });
  await pages.refresh();
  await service.fault({ procedure, status: 503 });
  await pages.refresh();
  expect([pages.read().items?.length, pages.read().loadError]).toEqual([30, null]);
});

test("a further page that a refresh overtook is dropped", async () => {
  const pages = createArtifactPages(undefined);
  await pages.refresh();
  await Promise.all([pages.loadMore(), pages.refresh()]);
  expect(pages.read().items).toHaveLength(30);
  await pages.loadMore();
  expect([pages.read().items?.length, pages.read().cursor]).toEqual([40, null]);
});
