/*
 * Checks how a route's parameter becomes a target and which space the calls of that target reach.
 */
import { expect, test, vi } from "vitest";
import { selectSpace } from "#client/session/space.ts";
import { ACCOUNT_SETTINGS, settingsRpc, settingsTarget } from "./settings-target.ts";

// Each inner array is a list of arguments, so the last case passes the array `["a"]` itself and
// not the string "a".
test.each([[""], [undefined], [["a"]]])("the parameter %j means the account", (spaceId) => {
  expect(settingsTarget(spaceId)).toBe(ACCOUNT_SETTINGS);
});

test("the calls of a space's screen go to that space, whatever is selected", async () => {
  const spaces: (string | null)[] = [];
  vi.stubGlobal("fetch", async (_address: string, request: RequestInit) => {
    spaces.push(new Headers(request.headers).get("x-tovela-space-id"));
    return Response.json({ json: { spaces: [] } });
  });
  await selectSpace("selected");
  await settingsRpc(settingsTarget("opened"))("models/list");
  // The account names no space, so this call carries the selected one.
  await settingsRpc(ACCOUNT_SETTINGS)("models/list");
  expect(spaces).toEqual(["opened", "selected"]);
});
