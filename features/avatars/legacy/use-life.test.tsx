/*
 * Checks how the life of a legacy avatar runs on over time: its schedules, its pokes and the
 * settling after work. The tests render the hooks alone, let faked time pass and read the shared
 * values or the result.
 */
import { act, renderHook } from "@testing-library/react";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { AvatarClockMode, AvatarLifeState } from "#shared/avatars/life/life-state.ts";
import { avatarSchedulePose } from "#shared/avatars/life/schedule.ts";
import { useLife, usePoke } from "./use-life.ts";
import { useSettling } from "./use-settling.ts";

// The performance clock is faked along with the timeouts, so both move on by just the milliseconds
// that a test lets pass.
beforeEach(() => void vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] }));
afterEach(() => void vi.useRealTimers());

const pass = (ms: number) => act(() => void vi.advanceTimersByTime(ms));

/**
 * Size and motion mode stay the same throughout, and a test changes the state and the clock by
 * rendering again.
 */
function renderLife(state: AvatarLifeState, clock: AvatarClockMode) {
  const { result, rerender } = renderHook(
    (props) => {
      const life = useLife(props.state, props.clock, 54, "lazy");
      return { life, poke: usePoke(life, props.clock === "running") };
    },
    { initialProps: { state, clock } },
  );
  return { result, rerender, schedule: () => result.current.life.schedule.get() };
}

test("after a pause an avatar goes on with the time and the pose at which it stopped", () => {
  const { rerender, schedule } = renderLife("working", "running");
  // The pose is taken before the pause, since a new schedule replaces this one later. The ten
  // minutes of stillness must not count: the new schedule starts at 0.25 seconds, not at 600.25.
  const pose = avatarSchedulePose(schedule(), 0.25);
  pass(250);
  rerender({ state: "working", clock: "still" });
  pass(600_000);
  rerender({ state: "thinking", clock: "running" });
  expect(schedule().slice(0, 2)).toMatchObject([{ start: 0.25, from: pose }, { clip: "still" }]);
});

test("the next schedule is planned five seconds before one ends", () => {
  const { schedule } = renderLife("thinking", "running");
  // A first schedule lasts 30 seconds here, so the next one is due at 25 and not a millisecond
  // earlier.
  pass(24_999);
  expect(schedule()[0]?.start).toBe(0);
  pass(1);
  expect(schedule()[0]?.start).toBe(25);
});

test("pokes come in turn, and a tap on a still avatar uses none up", () => {
  const { result, rerender } = renderLife("idle", "running");
  const pokes = (["running", "still", "running", "running", "running"] as const).map((clock) => {
    rerender({ state: "idle", clock });
    result.current.poke();
    return result.current.life.poke.get();
  });
  // The second "spin" is left over from the first tap, as the tap on the still avatar changed
  // nothing. The turn then goes on with "bounce".
  expect(pokes).toEqual(["spin", "spin", "bounce", "nod", "spin"]);
});

test("an avatar settles after each spell of work, for the full time", () => {
  const { result, rerender } = renderHook(useSettling, { initialProps: "idle" });
  expect(result.current).toBe(false);
  // The first settling is cut short by new work after 1000 ms. Had its timer lived on, it would
  // end the second one early, which must last 1399 ms and stop at 1400.
  for (const ms of [1000, 1399]) {
    rerender("working");
    expect(result.current).toBe(false);
    rerender("idle");
    pass(ms);
    expect(result.current).toBe(true);
  }
  pass(1);
  expect(result.current).toBe(false);
});
