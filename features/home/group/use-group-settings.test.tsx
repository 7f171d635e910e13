/*
 * Tests how saving group settings deals with members changed elsewhere, with answers that get lost
 * and with retries. Each test creates a group through `rpc`, drives the hook as the screen would,
 * and then compares the hook's state with what the server lists. Direct `rpc` calls play the other
 * device, and faults set on the service hold, lose or refuse an update.
 */
import { act, renderHook, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { stack } from "#tests/router.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { useGroupSettings } from "./use-group-settings.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));

const service = serviceForEachTest({ upTo: "space" });

test("members that another device has added stay, and are shown", async () => {
  const [first, second, third, fourth] = (await rpc("bots/list")).map(({ id }) => id);
  const group = await rpc("groups/create", { name: "Garden", botIds: [first!, second!] });
  const { result } = renderHook(() => useGroupSettings(group.id));
  await waitFor(() => expect(result.current.load.data).toBeDefined());

  const changed = [first!, second!, third!];
  // Goes past the hook, which still takes [first, second] for the stored members.
  await rpc("groups/update", { groupId: group.id, botIds: changed });
  act(() => result.current.setSelected([first!, fourth!]));
  act(() => result.current.save());
  await waitFor(() => expect(result.current.error).toBe("The members were changed meanwhile"));
  // The person's own choice gives way to the stored members, and the screen stays open to show
  // them.
  expect(result.current.selected).toEqual(changed);
  expect(stack.steps).toEqual([]);

  // This choice starts from the three members now shown, so what it expects matches the server and
  // the save succeeds.
  act(() => result.current.setSelected([first!, third!]));
  act(() => result.current.save());
  await waitFor(() => expect(stack.steps).toHaveLength(1));
  const stored = (await rpc("groups/list")).find(({ id }) => id === group.id);
  expect(stored?.members.map(({ botId }) => botId)).toEqual([first, third]);
});

test("members that one has stored oneself are no conflict, also when nobody heard of it", async () => {
  const [first, second, third, fourth] = (await rpc("bots/list")).map(({ id }) => id);
  const group = await rpc("groups/create", { name: "Garden", botIds: [first!, second!] });
  // Each call mounts the hook anew for the same group, like another visit to the screen.
  const open = () => renderHook(() => useGroupSettings(group.id));
  const stored = async () => {
    const groups = await rpc("groups/list");
    return groups.find(({ id }) => id === group.id)?.members.map(({ botId }) => botId);
  };

  // The save ends when its person has left and come back.
  const left = open();
  await waitFor(() => expect(left.result.current.load.data).toBeDefined());
  // Holds the update until `release`, so that the first mount goes away with its save still
  // running.
  await service.fault({ procedure: "groups/update", held: true });
  act(() => left.result.current.setSelected([first!, third!]));
  act(() => left.result.current.save());
  left.unmount();
  const { result } = open();
  await waitFor(() => expect(result.current.load.data).toBeDefined());
  await service.release();
  await waitFor(() => expect(result.current.isSaving).toBe(false));
  // The list loaded by this mount may be older than the save, whose result has to win.
  expect(result.current.selected).toEqual([first, third]);

  // The answer is lost, and what it would have told is taken back.
  await service.fault({ procedure: "groups/update", lost: true });
  act(() => result.current.setSelected([first!, fourth!]));
  act(() => result.current.save());
  await waitFor(() => expect(result.current.error).toBeDefined());
  // The hook saw a failure, yet the server has stored the change.
  expect(await stored()).toEqual([first, fourth]);
  // This equals the members the hook believes stored, and is sent only because the lost save had
  // sent members too. The server has [first, fourth] where [first, third] is expected; as that
  // matches the earlier try, the hook sends the update again instead of reporting a conflict.
  act(() => result.current.setSelected([first!, third!]));
  act(() => result.current.save());
  await waitFor(() => expect(stack.steps).toHaveLength(1));
  expect(await stored()).toEqual([first, third]);
});

test("a new name is no change of the members, also at its second try", async () => {
  const [first, second, third] = (await rpc("bots/list")).map(({ id }) => id);
  const group = await rpc("groups/create", { name: "Garden", botIds: [first!, second!] });
  const { result } = renderHook(() => useGroupSettings(group.id));
  await waitFor(() => expect(result.current.load.data).toBeDefined());
  // Refuses the first save, so that the new name is kept as a failed try.
  await service.fault({ procedure: "groups/update", status: 503 });
  act(() => result.current.setName("Yard"));
  act(() => result.current.save());
  await waitFor(() => expect(result.current.error).toBeDefined());

  // Changes the members between the two tries, while the hook still holds the old ones.
  await rpc("groups/update", { groupId: group.id, botIds: [first!, third!] });
  act(() => result.current.save());
  await waitFor(() => expect(stack.steps).toHaveLength(1));
  const stored = (await rpc("groups/list")).find(({ id }) => id === group.id);
  // Both changes survive: the second try sends the name alone, as the members were neither altered
  // nor sent before.
  expect(stored).toMatchObject({ name: "Yard", members: [{ botId: first }, { botId: third }] });
});
