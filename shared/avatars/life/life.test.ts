/*
 * Checks the avatar's life from single clips up to whole frames: a pose at a given time, the mode
 * of the clock, the order of a schedule and the blend of clip, resting blink, poke and morph. The
 * schedules get their randomness from a seed, so each case gives the same result at every run.
 * Most expected objects name only the fields that matter to the case.
 */
import { describe, expect, test } from "vitest";
import { shippedRandom } from "../hash.ts";
import {
  AVATAR_CLIP_POOLS,
  AVATAR_CLIPS,
  AVATAR_REST_POSE,
  avatarClip,
  avatarClipPose,
} from "./clips.ts";
import { type AvatarMoment, liveFrame } from "./frame.ts";
import { type AvatarCircumstances, avatarClock } from "./life-state.ts";
import { avatarClipPool, avatarSchedule, avatarSchedulePose } from "./schedule.ts";
import { avatarEase, DEFAULT_EASE } from "./track.ts";

/**
 * Three digits mean a tolerance of 0.0005, which lets the tables hold rounded numbers.
 */
const near = (values: object) =>
  Object.fromEntries(
    Object.entries(values).map(([name, value]) => [name, expect.closeTo(value, 3)]),
  );

describe("clips", () => {
  test.each(Object.entries(AVATAR_CLIPS))("%s begins and ends at rest", (name, clip) => {
    expect(avatarClipPose(clip, 0)).toEqual(AVATAR_REST_POSE);
    // A full turn looks like rest, so the spin may end at 360. The schedule takes the whole turn
    // off before the next clip.
    const end = { ...AVATAR_REST_POSE, roll: name === "spin" ? 360 : 0 };
    expect(avatarClipPose(clip, clip.duration)).toEqual(near(end));
  });

  // Tilt is caught with its lids half shut twice, while they close and while they open.
  // "constructor" is a name that plain objects inherit, and it must still give the rest pose.
  test.each([
    ["tilt", 0.25, { pitch: -7, yaw: 10, roll: 8, x: 0.03, y: 0 }],
    ["tilt", 1.04, { lid: 0.5 }],
    ["tilt", 1.15, { lid: 0.5 }],
    ["lean", 1.5, { lid: 0.3, zoom: 1.12 }],
    ["lean", 1.78, { lid: 1 }],
    ["constructor", 1, AVATAR_REST_POSE],
  ])("%s at %f s has %j", (name, time, pose) => {
    expect(avatarClipPose(avatarClip(name), time)).toMatchObject(near(pose));
  });

  test("easing solves the curve for the time", () => {
    // Putting 0.25 straight into the curve's height would give 0.156. The right value needs the
    // curve parameter at which the time is 0.25, about 0.216.
    expect(avatarEase(DEFAULT_EASE, 0.25)).toBeCloseTo(0.1202, 4);
  });
});

test.each<[Partial<AvatarCircumstances>, string]>([
  [{}, "running"],
  [{ size: 24 }, "still"],
  [{ mode: "static" }, "still"],
  [{ onScreen: false }, "still"],
  [{ hasEyes: false }, "still"],
  [{ reducedMotion: true }, "still"],
  [{ state: "idle" }, "still"],
  [{ state: "idle", settling: true }, "running"],
  [{ state: "idle", mode: "live" }, "parked"],
  [{ state: "idle", mode: "running" }, "running"],
])("the clock of a working avatar with %j is %s", (change, clock) => {
  const seen = { onScreen: true, hasEyes: true, settling: false, reducedMotion: false };
  // The unchanged case is one step above the still size, so the row with size 24 tests the limit
  // itself.
  expect(avatarClock({ ...seen, mode: "lazy", size: 25, state: "working", ...change })).toBe(clock);
});

const plan = (pool: readonly string[], seed = 1, from = AVATAR_REST_POSE) =>
  avatarSchedule(pool, 10, from, shippedRandom(seed));
const names = (pool: readonly string[], seed?: number) =>
  plan(pool, seed).map((segment) => ("clip" in segment ? segment.clip : "bridge"));

describe("a schedule", () => {
  test("repeats no clip, and needs no bridge, not even after a spin", () => {
    for (let seed = 0; seed < 50; seed++) {
      const clips = names(AVATAR_CLIP_POOLS.working, seed);
      expect(clips).toContain("spin");
      // At the first place clips[at - 1] is undefined, which equals no name.
      expect(clips.filter((name, at) => name === "bridge" || name === clips[at - 1])).toEqual([]);
    }
  });

  test("repeats the only clip of its pool, and leaves out the double blink when small", () => {
    // One clip drawn once in each of the six default cycles makes six segments.
    expect(names(avatarClipPool("thinking", 54, "lazy"))).toHaveLength(6);
    expect(names(avatarClipPool("idle", 44, "live"))).toContain("blink");
    expect(names(avatarClipPool("idle", 43, "live"))).not.toContain("blink");
  });

  test("that begins in the middle of a spin finds the short way to rest", () => {
    // From 300 the nearest whole turn is 360, so the bridge runs from -60 up to 0. Times before
    // the start hold its first pose.
    const segments = plan(["still"], 1, { ...AVATAR_REST_POSE, roll: 300 });
    const rolls = [0, 10, 10.3, 10.6, 999].map((time) => avatarSchedulePose(segments, time).roll);
    expect(rolls).toEqual([-60, -60, expect.closeTo(-30), 0, 0]);
  });
});

// Awake, a yaw of 20 degrees gives eyeX 34 × sin 20° = 11.629. The spin poke is read at 0.45,
// right on a key, so the key's own values come out.
test.each<[string, Partial<AvatarMoment>, object]>([
  ["awake", {}, { rotate: 16, translateX: 0.03, eyeX: 11.629, scaleX: 0.945 }],
  ["asleep", { awake: 0 }, { rotate: 0, translateX: 0, eyeX: 0, scaleX: 1, lid: 1 }],
  ["asleep at a blink", { awake: 0, seconds: 1.1 }, { lid: 0.1 }],
  [
    "asleep since its clock stopped at a blink",
    { awake: 0, seconds: 1.1, isLive: false },
    { lid: 1 },
  ],
  ["turned into dots", { awake: 0, morph: 1.05 }, { scaleX: 0.16, scaleY: 0.16 }],
  ["poked", { awake: 0, poke: "spin", pokeProgress: 0.45 }, { rotate: -170, eyeY: -6 }],
  ["after a poke", { awake: 0, poke: "spin" }, { rotate: 0 }],
])("the frame of an avatar %s", (_, change, frame) => {
  const schedule = [{ start: 0, duration: 3, clip: "tilt" }];
  const moment = {
    seconds: 0.5,
    isLive: true,
    awake: 1,
    morph: 0,
    schedule,
    poke: null,
    pokeProgress: 1,
  };
  expect(liveFrame({ ...moment, ...change }).frame).toMatchObject(near(frame));
});
