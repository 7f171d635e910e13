import { afterEach, expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { selectSpace } from "#client/session/space.ts";
import type { AppConnectBlock } from "#shared/tools/app-connections.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { authorizeApp } from "./authorize-app.ts";

const browser = vi.hoisted(() => vi.fn<(address: string) => Promise<void>>());
vi.mock("#platform/device/links.ts", () => ({ openAddress: browser }));
vi.mock("#shared/net/cancellation.ts", async (original) => ({
  ...(await original<object>()),
  abortableDelay: async () => {},
}));

const service = serviceForEachTest();
afterEach(() => void vi.restoreAllMocks());

const lastBlock = async () =>
  (await rpc("threads/get", { botId: service.botId })).messages.at(-1)?.blocks[0];

async function askedForApp() {
  browser.mockReset();
  const { botId } = service;
  await rpc("threads/send", { botId, text: "connect" });
  await expect.poll(lastBlock).toMatchObject({ kind: "app_connect" });
  const { threadId, messages } = await rpc("threads/get", { botId });
  const block: AppConnectBlock = {
    kind: "app_connect",
    provider: "calendar",
    name: "Calendar",
    description: "",
    logo: null,
    status: "pending",
  };
  return { botId, threadId, messageId: messages.at(-1)!.id, block };
}

test.each([
  ["polls that fail for a while", { status: 503, times: 3 }, "connected", "connected"],
  ["polls that never succeed", { status: 503, times: 60 }, "pending", "pending"],
  ["a connection that is gone", { status: 404, code: "NOT_FOUND" }, "aborted", "pending"],
])("%s", async (_case, fault, outcome, status) => {
  const request = await askedForApp();
  await service.fault({ procedure: "connections/complete", ...fault });
  expect(await authorizeApp(request, new AbortController().signal)).toBe(outcome);
  expect(await lastBlock()).toMatchObject({ status });
});

test("leaving while the browser is open tells the bot nothing", async () => {
  const request = await askedForApp();
  const flow = new AbortController();
  browser.mockImplementation(async () => flow.abort());
  expect(await authorizeApp(request, flow.signal)).toBe("aborted");
  expect(await lastBlock()).toMatchObject({ status: "pending" });
});

test("a sign-in ends in its own space when a chat of another one is opened meanwhile", async () => {
  const request = await askedForApp();
  const { id } = await rpc("spaces/create", { name: "Garden" });
  browser.mockImplementation(async () => {
    await selectSpace(id);
  });
  expect(await authorizeApp(request, new AbortController().signal)).toBe("connected");
  await selectSpace(service.spaceId);
  expect(await lastBlock()).toMatchObject({ status: "connected" });
});

test.each(["javascript:alert(1)", "tel:112"])("%s is not opened", async (authorizationUrl) => {
  const request = await askedForApp();
  const json = { connectionId: "c", authorizationUrl };
  vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(Response.json({ json }));
  await expect(authorizeApp(request, new AbortController().signal)).rejects.toMatchObject({
    cause: "The address is not a web address",
  });
  expect(browser).not.toHaveBeenCalled();
});
