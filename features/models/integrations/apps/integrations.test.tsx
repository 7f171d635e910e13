import { act, renderHook, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { selectSpace } from "#client/session/space.ts";
import { answerNext } from "#tests/next-answer.ts";
import { stack } from "#tests/router.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { newSourceDraft, sourceInstallInput } from "./custom-source.ts";
import { useIntegrations } from "./use-integrations.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));
vi.mock("#platform/device/links.ts", () => ({ openAddress: async () => {} }));

const service = serviceForEachTest();

/** With so many accounts at the app that needs no sign-in. */
async function open(accounts = 0) {
  for (let count = 0; count < accounts; count++) {
    await rpc("connections/begin", { provider: "dailynews", displayName: `News ${count}` });
  }
  const { result, unmount } = renderHook(useIntegrations);
  await waitFor(() => expect(result.current.catalog).toBeDefined());
  const app = (slug: string) => result.current.catalog!.find((each) => each.slug === slug)!;
  const shown = (field: "displayName" | "status") =>
    result.current.connections.map((account) => account[field]);
  return { result, unmount, app, shown };
}

test("the saved copy is shown while the server can't be reached, but not in another space", async () => {
  (await open(1)).unmount();
  await service.fault({ procedure: "connections/catalog", status: 503, times: 2 });
  const { result, shown } = await open();
  await waitFor(() => expect(result.current.error).toBe("Could not reach the server"));
  expect(shown("displayName")).toEqual(["News 0"]);
  act(() => result.current.openDetail("composio:dailynews"));

  stack.blur();
  await selectSpace((await rpc("spaces/create", { name: "Garden" })).id);
  stack.focus();
  expect(result.current).toMatchObject({ catalog: undefined, connections: [] });
  await waitFor(() => expect(result.current.error).toBeDefined());
  act(() => result.current.retry());
  await waitFor(() => expect(result.current.catalog).toBeDefined());
  expect(result.current).toMatchObject({ connections: [], openApp: undefined, error: undefined });
});

test("a renamed account keeps its place, and a refused name is told", async () => {
  const { result, shown } = await open(2);
  const rename = (label: string) =>
    act(() => result.current.renameAccount(result.current.connections[0]!, label));
  await rename(" Morning ");
  await service.fault({ procedure: "connections/rename", status: 403, message: "Not here" });
  await rename("  ");
  expect(result.current.error).toBeUndefined();
  await rename("Evening");
  expect(result.current.error).toBe("Not here");
  expect(shown("displayName")).toEqual(["Morning", "News 1"]);
});

test("an uninstall that fails halfway keeps the detail open and shows what the server has", async () => {
  const { result, app, shown } = await open(3);
  act(() => result.current.openDetail("composio:dailynews"));
  await service.fault({ procedure: "connections/revoke" });
  await service.fault({ procedure: "connections/revoke", lost: true });
  await act(() => result.current.uninstall(app("dailynews")));
  expect(shown("status")).toEqual(["revoked", "revoked", "connected"]);
  expect(result.current.error).toBeDefined();
  expect(result.current.openApp?.connected).toBe(true);

  await act(() => result.current.uninstall(app("dailynews")));
  expect(result.current.openApp).toBeUndefined();
  expect(app("dailynews").connected).toBe(false);
});

test.each(["leaving the screen", "another sign-in"])("%s ends a sign-in", async (what) => {
  const { result, app } = await open();
  let connecting: Promise<void> | undefined;
  act(() => void (connecting = result.current.connect(app("gmail"))));
  expect(result.current.isBusy("composio:gmail")).toBe(true);
  if (what === "leaving the screen") stack.blur();
  else await act(() => result.current.connect(app("dailynews")));
  await act(async () => connecting);
  expect(result.current.isBusy("composio:gmail")).toBe(false);
  const accounts = await rpc("connections/list");
  expect(accounts.find(({ provider }) => provider === "gmail")?.status).toBe("pending");
});

test("a sign-in that was given up for another tells no failure", async () => {
  const { result, app } = await open();
  const answer = Promise.withResolvers();
  const isAsked = answerNext("connections/begin", answer.promise);
  let first: Promise<void> | undefined;
  act(() => void (first = result.current.connect(app("gmail"))));
  await isAsked;
  await act(() => result.current.connect(app("dailynews")));
  answer.reject(new Error("Offline"));
  await act(async () => first);
  expect(result.current.error).toBeUndefined();
});

test("a token is sent only while its field is shown", () => {
  const draft = { ...newSourceDraft("api"), address: " https://example.com ", token: " secret " };
  expect(sourceInstallInput(draft)).toStrictEqual({
    kind: "api",
    name: "Custom connector",
    source: "https://example.com",
    config: { openApi: true, auth: { type: "none" } },
  });
  expect(sourceInstallInput({ ...draft, isBearer: true })).toMatchObject({
    credential: "secret",
    config: { auth: { type: "bearer" } },
  });
});
