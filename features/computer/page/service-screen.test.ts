/*
 * Takes a bot's computer through boot, takeover and release, and checks after each step which
 * addresses the screen accepts input at.
 */
import { expect, test } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { serviceForEachTest } from "#tests/service.ts";

const service = serviceForEachTest({ upTo: "space" });

const body = JSON.stringify({ notes: "Hello", isHuman: true });
/**
 * The relative path replaces the last segment of the screen's path and drops its query and
 * fragment; the segments before it stay.
 */
const write = async (url: string) =>
  (await fetch(new URL("desktop", url), { method: "POST", body })).status;

test("a screen takes input only with the address of a lease that still holds", async () => {
  const bot = { botId: service.botId };
  const address = async () => (await rpc("computer/screenUrl", bot)).url ?? "";
  await rpc("computer/boot", bot);
  const view = await address();
  expect((await fetch(view)).status).toBe(200);
  // The extra digit alters the segment behind the kind, and the address is refused.
  expect((await fetch(view.replace("/view/", "/view/1"))).status).toBe(403);
  expect(await write(view)).toBe(403);

  await rpc("computer/takeover", bot);
  const control = await address();
  expect(await write(view.replace("/view/", "/control/"))).toBe(403);
  expect(await write(control)).toBe(200);

  await rpc("computer/release", bot);
  expect(await write(control)).toBe(403);
  // A new takeover doesn't revive the address of the released one.
  await rpc("computer/takeover", bot);
  expect(await write(control)).toBe(403);
});
