import { act, renderHook, waitFor } from "@testing-library/react";
import { beforeEach, expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { selectSpace } from "#client/session/space.ts";
import { alerts } from "#tests/alerts.ts";
import { answerNext } from "#tests/next-answer.ts";
import { stack } from "#tests/router.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { newSourceDraft, sourceInstallInput } from "./custom-source.ts";
import { useApp } from "./use-app.ts";
import { useIntegrations } from "./use-integrations.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));
const opened = vi.hoisted(() => new Array<string>());
vi.mock("#platform/device/links.ts", () => ({
  openAddress: async (address: string) => void opened.push(address),
}));
beforeEach(() => void opened.splice(0));

const service = serviceForEachTest();

/** With so many accounts at the app that needs no sign-in. */
async function withAccounts(accounts: number) {
  for (let count = 0; count < accounts; count++) {
    await rpc("connections/begin", { provider: "dailynews", displayName: `News ${count}` });
  }
}

async function open(accounts = 0) {
  await withAccounts(accounts);
  const { result, unmount } = renderHook(useIntegrations);
  await waitFor(() => expect(result.current.catalog).toBeDefined());
  const app = (slug: string) => result.current.catalog!.find((each) => each.slug === slug)!;
  return { result, unmount, app };
}

async function openApp(accounts: number) {
  await withAccounts(accounts);
  const { result, unmount } = renderHook(() => useApp("composio:dailynews"));
  await waitFor(() => expect(result.current.snapshot.isFresh).toBe(true));
  return { result, unmount };
}

test("the saved copy is shown while the server can't be reached, but not in another space", async () => {
  (await open(1)).unmount();
  await service.fault({ procedure: "connections/catalog", status: 503, times: 2 });
  const { result } = await open();
  await waitFor(() => expect(result.current.error).toBe("Could not reach the server"));
  expect(result.current.connections).toMatchObject([{ displayName: "News 0" }]);

  stack.blur();
  await selectSpace((await rpc("spaces/create", { name: "Garden" })).id);
  stack.focus();
  expect(result.current).toMatchObject({ catalog: undefined, connections: [] });
  await waitFor(() => expect(result.current.error).toBeDefined());
  act(() => result.current.retry());
  await waitFor(() => expect(result.current.catalog).toBeDefined());
  expect(result.current).toMatchObject({ connections: [], error: undefined });
});

test("a renamed account keeps its place, also in the list", async () => {
  const list = await open(2);
  const { result } = await openApp(0);
  const [account] = result.current.accounts;
  act(() => result.current.typeLabel(account!, " Morning "));
  await act(() => result.current.saveLabel(account!));
  for (const { displayName } of [result.current.accounts[0]!, list.result.current.connections[0]!])
    expect(displayName).toBe("Morning");
  act(() => result.current.typeLabel(account!, "  "));
  await act(() => result.current.saveLabel(account!));
  expect(result.current.error).toBeUndefined();
});

test("an answer from before an account was renamed doesn't bring the old name back", async () => {
  const { result } = await openApp(1);
  const [account] = result.current.accounts;
  const answer = Promise.withResolvers();
  const isAsked = answerNext("connections/list", answer.promise);
  let loading: Promise<void> | undefined;
  act(() => void (loading = result.current.snapshot.reload()));
  await isAsked;
  act(() => result.current.typeLabel(account!, "Morning"));
  await act(() => result.current.saveLabel(account!));
  answer.resolve([account]);
  await act(async () => loading);
  expect(result.current.accounts).toMatchObject([{ displayName: "Morning" }]);
});

test("a late change of an account stays out of the space that was selected meanwhile", async () => {
  const { result, unmount } = await openApp(1);
  const { snapshot, accounts } = result.current;
  stack.blur();
  await selectSpace((await rpc("spaces/create", { name: "Garden" })).id);
  stack.focus();
  await waitFor(() => expect(result.current.snapshot.isFresh).toBe(true));
  act(() => snapshot.updateAccount(accounts[0]!));
  unmount();
  await service.fault({ procedure: "connections/catalog", status: 503 });
  const again = (await open()).result;
  expect(again.current.connections).toEqual([]);
});

test("a label that is refused after its screen was left is told, and waits there", async () => {
  const { result, unmount } = await openApp(1);
  await service.fault({ procedure: "connections/rename", status: 403, message: "Not here" });
  act(() => result.current.typeLabel(result.current.accounts[0]!, "Evening"));
  unmount();
  await waitFor(() =>
    expect(alerts).toMatchObject([{ title: "Could not rename connection", message: "Not here" }]),
  );
  const again = (await openApp(0)).result;
  expect(again.current.labelOf(again.current.accounts[0]!)).toBe("Evening");
  await act(() => again.current.saveLabel(again.current.accounts[0]!));
  expect(again.current.accounts).toMatchObject([{ displayName: "Evening" }]);
});

test("an uninstall that fails halfway stays on the screen and shows what the server has", async () => {
  stack.path = "/integration";
  const { result } = await openApp(3);
  await service.fault({ procedure: "connections/revoke" });
  await service.fault({ procedure: "connections/revoke", lost: true });
  await act(() => result.current.uninstall());
  expect(result.current.accounts).toMatchObject([{ displayName: "News 2" }]);
  expect(result.current.error).toBeDefined();
  expect(stack.steps).toEqual([]);

  await act(() => result.current.uninstall());
  expect(stack.steps).toEqual([["back", undefined]]);
  expect(result.current.app?.connected).toBe(false);
});

test("an uninstall ends in its own space when another one is selected halfway", async () => {
  const { result } = await openApp(2);
  await service.fault({ procedure: "connections/revoke", held: true });
  let uninstalling: Promise<void> | undefined;
  act(() => void (uninstalling = result.current.uninstall()));
  await act(async () => selectSpace((await rpc("spaces/create", { name: "Garden" })).id));
  await act(async () => {
    await service.release();
    await uninstalling;
    await selectSpace(service.spaceId);
  });
  const statuses = (await rpc("connections/list")).map(({ status }) => status);
  expect(statuses).toEqual(["revoked", "revoked"]);
});

test("a sign-in goes on while another screen is open, and ends with the next sign-in", async () => {
  const { result, app } = await open();
  let connecting: Promise<void> | undefined;
  act(() => void (connecting = result.current.connect(app("gmail"))));
  await waitFor(() => expect(opened).toHaveLength(1));
  stack.blur();
  expect(result.current.isBusy("composio:gmail")).toBe(true);
  stack.focus();
  await act(() => result.current.connect(app("dailynews")));
  await act(async () => connecting);
  expect(result.current.isBusy("composio:gmail")).toBe(false);
  const accounts = await rpc("connections/list");
  expect(accounts.find(({ provider }) => provider === "gmail")?.status).toBe("pending");
});

test("the page to sign in at opens for nobody who has left", async () => {
  const { result, app } = await open();
  let connecting: Promise<void> | undefined;
  act(() => void (connecting = result.current.connect(app("gmail"))));
  stack.blur();
  await act(async () => connecting);
  expect(opened).toEqual([]);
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
