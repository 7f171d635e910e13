import { expect, test, vi } from "vitest";
import { notePlace } from "#client/api/note-place.ts";
import { rpc } from "#client/api/rpc.ts";
import { selectSpace } from "#client/session/space.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { connectApp } from "./connect-app.ts";

const browser = vi.hoisted(() => vi.fn<(address: string) => Promise<void>>());
vi.mock("#platform/device/links.ts", () => ({ openAddress: browser }));
vi.mock("#shared/net/cancellation.ts", async (original) => ({
  ...(await original<object>()),
  abortableDelay: async () => {},
}));

const service = serviceForEachTest();

test("an app is connected where it was asked for, whatever space is selected meanwhile", async () => {
  const [app] = await rpc("connections/catalog", { query: "gmail" });
  const { id } = await rpc("spaces/create", { name: "Garden" });
  browser.mockImplementation(async () => {
    await selectSpace(id);
  });
  await connectApp(app!, [], { hasFocus: () => true, place: notePlace() });
  await selectSpace(service.spaceId);
  expect(await rpc("connections/list")).toMatchObject([{ status: "connected" }]);
});
