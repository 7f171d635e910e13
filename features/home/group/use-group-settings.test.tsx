import { act, renderHook, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { stack } from "#tests/router.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { useGroupSettings } from "./use-group-settings.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));

serviceForEachTest({ upTo: "space" });

test("members that another device has added stay, and are shown", async () => {
  const [first, second, third, fourth] = (await rpc("bots/list")).map(({ id }) => id);
  const group = await rpc("groups/create", { name: "Garden", botIds: [first!, second!] });
  const { result } = renderHook(() => useGroupSettings(group.id));
  await waitFor(() => expect(result.current.load.data).toBeDefined());

  const changed = [first!, second!, third!];
  await rpc("groups/update", { groupId: group.id, botIds: changed });
  act(() => result.current.setSelected([first!, fourth!]));
  act(() => result.current.save());
  await waitFor(() => expect(result.current.error).toBe("The members were changed meanwhile"));
  expect(result.current.selected).toEqual(changed);
  expect(stack.steps).toEqual([]);

  act(() => result.current.setSelected([first!, third!]));
  act(() => result.current.save());
  await waitFor(() => expect(stack.steps).toHaveLength(1));
  const stored = (await rpc("groups/list")).find(({ id }) => id === group.id);
  expect(stored?.members.map(({ botId }) => botId)).toEqual([first, third]);
});
