import { act, renderHook, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { archiveChat } from "#client/chats/chat-operations.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import { alerts, answerAlert } from "#tests/alerts.ts";
import { stack } from "#tests/router.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { useArchive } from "./use-archive.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));

const service = serviceForEachTest();

async function openArchive() {
  const { result } = renderHook(useArchive);
  const names = () => result.current.bots?.map(({ name }) => name);
  await waitFor(() => expect(names()).toEqual(["Vera", "Hugo"]));
  return { result, names, ofOtherSpace: result.current.bots![1]! };
}

test("a list that fails keeps its chats, and a group is restored", async () => {
  const [group] = await rpc("groups/list");
  await rpc("groups/archive", { groupId: group!.id });
  const { result, names } = await openArchive();
  await service.fault({ procedure: "bots/listArchived", status: 403, message: "Not now" });
  await act(() => result.current.restore("group", result.current.groups[0]!));
  await waitFor(() => expect(result.current).toMatchObject({ error: "Not now", groups: [] }));
  expect(names()).toEqual(["Vera", "Hugo"]);
  await act(() => result.current.reload());
  expect(result.current.error).toBeUndefined();
});

test("what is archived in the inbox beside joins the open list", async () => {
  const { names } = await openArchive();
  await act(() => archiveChat("bot", { id: service.botId }));
  await waitFor(() => expect(names()).toHaveLength(3));
});

test("a bot is deleted in its own space, whichever is selected", async () => {
  const { result, names, ofOtherSpace } = await openArchive();
  await result.current.remove(ofOtherSpace);
  await answerAlert("Delete Hugo?", "Keep memories");
  await waitFor(() => expect(names()).toEqual(["Vera"]));
  expect(selectedSpaceId()).toBe(service.spaceId);
});

test("a chat opens once it has loaded, at a second try if need be", async () => {
  const { result, ofOtherSpace } = await openArchive();
  await service.fault({ procedure: "threads/get", status: 500 });
  await act(() => result.current.open(ofOtherSpace));
  expect(stack.steps).toEqual([]);
  await answerAlert("Could not load bot", "Try again.");
  await waitFor(() =>
    expect(stack.steps).toMatchObject([["navigate", { params: { readOnly: "1" } }]]),
  );
  expect(selectedSpaceId()).toBe(ofOtherSpace.spaceId);
});

test("whoever has left gets no chat, but hears of a bot that was not restored", async () => {
  const { result, ofOtherSpace } = await openArchive();
  await service.fault({ procedure: "bots/restore", status: 500 });
  await service.fault({ procedure: "threads/get", status: 500 }); // for the first `open` alone
  const open = () => result.current.open(ofOtherSpace);
  for (const begin of [open, open, () => result.current.restore("bot", ofOtherSpace)]) {
    expect(alerts).toEqual([]);
    stack.focus();
    const work = begin();
    stack.blur();
    await act(() => work);
  }
  expect(alerts).toMatchObject([{ title: "Could not restore bot" }]);
  expect(stack.steps).toEqual([]);
});
