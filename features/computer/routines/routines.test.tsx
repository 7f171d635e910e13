import { setTimeout } from "node:timers/promises";
import { act, fireEvent, render, renderHook, screen, waitFor } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { clearSessionToken } from "#client/session/session.ts";
import { selectSpace } from "#client/session/space.ts";
import { queryClient } from "#client/stores/queries.ts";
import type { Routine } from "#contract/work/routines.ts";
import { watchCalls } from "#tests/network.ts";
import { stack } from "#tests/router.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { loadBotRoutines, removeBotRoutine, setRoutineActive } from "./bot-routines.ts";
import { RoutineDetail } from "./routine-screen.tsx";
import { routineRowDetail, routineStatusLine } from "./routine-texts.ts";
import { ROUTINES_POLL_MS, useBotRoutines } from "./use-bot-routines.ts";
import { useRoutineRuns } from "./use-routine-runs.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("expo-router/react-navigation", async () => ({
  HeaderHeightContext: (await import("react")).createContext(0),
}));
vi.mock("react-native-safe-area-context", () => ({
  useSafeAreaInsets: () => ({ top: 0, right: 0, bottom: 0, left: 0 }),
}));

const service = serviceForEachTest();
afterEach(() => void vi.useRealTimers());

async function openList() {
  const { result } = renderHook(() => useBotRoutines(service.botId));
  await waitFor(() => expect(result.current.routines).toHaveLength(3));
  const errors: unknown[] = [];
  const first = () => result.current.routines![0]!;
  const toggle = (active: boolean) =>
    act(async () => setRoutineActive(service.botId, first(), active, (e) => errors.push(e)));
  return { result, first, toggle, errors };
}

const pause = () => act(() => setTimeout(20));
const storedRoutines = () => rpc("routines/list", { botId: service.botId });

test("a switch shows at once on every screen, and goes back when it is refused", async () => {
  const { first, toggle, errors } = await openList();
  const other = renderHook(() => useBotRoutines(service.botId, { poll: false })).result;
  await service.fault({ procedure: "routines/update", status: 403, held: true });
  await toggle(false);
  await waitFor(() => expect(other.current.routines?.[0]?.active).toBe(false));
  await service.release();
  await waitFor(() => expect(errors).toMatchObject([{ status: 403 }]));
  await waitFor(() => expect(first().active).toBe(true));
});

test("switches are sent one after another, and reloads wait for the last", async () => {
  const { first, toggle } = await openList();
  await service.fault({ procedure: "routines/update", held: true });
  const calls = watchCalls(/^routines/);
  await toggle(false);
  await toggle(true);
  const loads = [loadBotRoutines(service.botId), loadBotRoutines(service.botId)];
  await service.release();
  await Promise.all(loads);
  await waitFor(() => expect(calls).toHaveLength(3));
  expect(calls).toMatchObject([
    { procedure: "routines/update", input: { active: false } },
    { procedure: "routines/update", input: { active: true } },
    { procedure: "routines/list" },
  ]);
  expect(first().active).toBe(true);
});

test("a switch that waits is sent also when another space is selected by then", async () => {
  const { first, toggle, errors } = await openList();
  const { id } = first();
  const { spaces } = await rpc("spaces/list");
  await service.fault({ procedure: "routines/update", held: true });
  const calls = watchCalls(/^routines\/update/);
  await toggle(false);
  await toggle(true);
  await selectSpace(spaces.find((space) => space.id !== service.spaceId)!.id);
  await service.release();
  await waitFor(() => expect(calls[1]?.isAnswered).toBe(true));
  await selectSpace(service.spaceId);
  const stored = await storedRoutines();
  expect(stored.find((routine) => routine.id === id)).toMatchObject({ active: true });
  expect(errors).toEqual([]);
});

test("a routine leaves the list only when the server has deleted it", async () => {
  const { result, first } = await openList();
  await service.fault({ procedure: "routines/remove", status: 500 });
  await expect(removeBotRoutine(service.botId, first().id)).rejects.toMatchObject({ status: 500 });
  expect(result.current.routines).toHaveLength(3);
  await act(() => removeBotRoutine(service.botId, first().id));
  await waitFor(() => expect(result.current.routines).toHaveLength(2));
  expect(await storedRoutines()).toHaveLength(2);
});

test("a failed read is tried once more", async () => {
  await service.fault({ procedure: "routines/list", status: 503 });
  expect((await openList()).result.current.error).toBeNull();
});

test("the list is polled only while its screen has the focus and the session lasts", async () => {
  await loadBotRoutines(service.botId);
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const calls = watchCalls(/^routines/);
  async function callsAfter(intervals: number) {
    for (let done = 0; done <= intervals; done += 1) {
      if (done > 0) vi.advanceTimersByTime(ROUTINES_POLL_MS);
      await pause();
      // A tick during a read would join it.
      while (queryClient.isFetching() > 0) await pause();
    }
    return calls.length;
  }
  renderHook(() => useBotRoutines(service.botId));
  expect(await callsAfter(2)).toBe(3);
  stack.blur();
  expect(await callsAfter(2)).toBe(3);
  stack.focus();
  expect(await callsAfter(0)).toBe(4);
  await act(() => clearSessionToken());
  expect(await callsAfter(2)).toBe(4);
});

test("the history comes in pages, and a run started twice with one nonce is there once", async () => {
  const routineId = (await storedRoutines())[0]!.id;
  const { result } = renderHook(() => useRoutineRuns(routineId));
  await waitFor(() => expect(result.current.runs).toHaveLength(5));
  act(() => result.current.loadOlder());
  await waitFor(() => expect(result.current.runs).toHaveLength(12));
  expect(result.current.hasOlder).toBe(false);

  const { runId } = await rpc("routines/testRun", { routineId, clientNonce: "once" });
  expect(await rpc("routines/testRun", { routineId, clientNonce: "once" })).toEqual({ runId });
  act(() => result.current.retry());
  await waitFor(() => expect(result.current.runs).toHaveLength(13));
  expect(result.current.runs?.[0]?.id).toBe(runId);
});

test("a run opens its message", async () => {
  const { botId } = service;
  stack.params = { botId, botName: "Ada", routineId: (await storedRoutines())[0]!.id };
  render(<RoutineDetail />);
  const history = await screen.findByRole("group", { name: "Run history" });
  fireEvent.click(history.querySelector("button")!);
  const { messages } = await rpc("threads/get", { botId });
  const params = { botId, name: "Ada", messageId: messages.at(-1)?.id };
  expect(stack.steps).toMatchObject([["navigate", { pathname: "/thread", params }]]);
});

test("only a fresh list says that a routine is gone", async () => {
  await loadBotRoutines(service.botId);
  await service.fault({ procedure: "routines/list", held: true });
  stack.params = { botId: service.botId, routineId: "gone" };
  render(<RoutineDetail />);
  await pause();
  expect(screen.queryByText("This routine no longer exists")).toBeNull();
  await service.release();
  await screen.findByText("This routine no longer exists");
});

const detailInBerlin = (routine: Routine) => routineRowDetail(routine, "Europe/Berlin");
const inBerlin = (routine?: Routine) => ({ ...routine!, timezone: "Europe/Berlin" });

test("a schedule names its zone in the list only when it isn't the device's", async () => {
  const [daily, tokyo, triage] = await storedRoutines();
  expect([inBerlin(daily), tokyo!, inBerlin(triage)].map(detailInBerlin)).toEqual([
    "Every day at 8:00 AM",
    "Weekdays at 3:30 PM (Asia/Tokyo), Paused",
    "Webhook, Slack message",
  ]);
  expect(routineStatusLine({ ...inBerlin(daily), crons: [] })).toBe("Active, Europe/Berlin");
});
