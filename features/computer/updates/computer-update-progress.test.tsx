/*
 * Tests when the jobs of computers are polled, and which buttons the sheet offers for each status.
 * The polling test runs on fake timers and counts the requests sent; the sheet is rendered
 * directly with a made-up job.
 */
import { act, render, screen } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { saveApiBase } from "#client/account/server-change.ts";
import { clearSessionToken, saveSessionToken } from "#client/session/session.ts";
import { selectSpace } from "#client/session/space.ts";
import { answerRequests, json } from "#tests/network.ts";
import { ComputerUpdateProgress } from "./computer-update-progress.tsx";
import { UpdateSheet } from "./update-sheet.tsx";

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("react-native-safe-area-context", () => ({ useSafeAreaInsets: () => ({}) }));

/**
 * Advances the fake clock inside `act`, so that the React updates it causes are applied before the
 * next expectation.
 */
const pass = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("jobs are asked for only during a session, also after a 401 for a space that was left", async () => {
  await saveApiBase("https://a.test");
  vi.useFakeTimers();
  const late = Promise.withResolvers<Response>();
  // The first request hangs on `late`, so its answer can be held back until the space has changed.
  const sent = answerRequests(() => (sent.length === 1 ? late.promise : json([])));
  render(<ComputerUpdateProgress />);
  await pass(30_000);
  expect(sent).toHaveLength(0);

  await selectSpace("first");
  await act(() => saveSessionToken("token"));
  await pass(0);
  // The space changes before the 401 arrives. That makes the error a stale one, and two more
  // requests must follow the first.
  await selectSpace("second");
  late.resolve(json({}, { status: 401 }));
  await pass(30_000);
  expect(sent.map(({ path }) => path)).toEqual(Array(3).fill("/rpc/computer/updates"));

  // Without a session the count has to stay at 3, even after another minute.
  await act(() => clearSessionToken());
  await pass(60_000);
  expect(sent).toHaveLength(3);
});

test.each([
  ["running", ["Continue in Background"]],
  ["interrupted", ["Continue in Background"]], // its work may still run
  ["failed", ["Recover computer", "Dismiss"]],
] as const)("an update that is %s offers %j", (status, offers) => {
  const about = { id: "1", botId: "ada", name: "Ada", mode: "team", action: "update" } as const;
  render(<UpdateSheet job={{ ...about, stage: "recreating", status }} />);
  expect(screen.getAllByRole("button").map((button) => button.textContent)).toEqual(offers);
});
