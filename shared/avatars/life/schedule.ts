import type { AvatarMotionMode } from "../motion-mode.ts";
import {
  AVATAR_BRIDGE,
  AVATAR_CLIP_POOLS,
  AVATAR_REST_POSE,
  avatarClip,
  avatarClipPose,
  type AvatarPose,
} from "./clips.ts";
import type { AvatarLifeState } from "./life-state.ts";
import { avatarEase } from "./track.ts";

/** A clip, or a bridge between two poses. Times are seconds of the avatar's own clock. */
export type AvatarScheduleSegment = { start: number; duration: number } & (
  | { clip: string }
  | { from: AvatarPose; to: AvatarPose }
);

export const AVATAR_COMPACT_SIZE = 44;

/** Always the very same list, so that a change of pool can be told by identity. */
export function avatarClipPool(
  state: AvatarLifeState,
  size: number,
  motion: AvatarMotionMode,
): readonly string[] {
  if (state !== "idle") return AVATAR_CLIP_POOLS[state];
  if (motion !== "live") return AVATAR_CLIP_POOLS.settling;
  return size < AVATAR_COMPACT_SIZE ? AVATAR_CLIP_POOLS.compactIdle : AVATAR_CLIP_POOLS.idle;
}

/** The pool shuffled again and again, each clip beginning where the one before has ended. */
export function avatarSchedule(
  pool: readonly string[],
  start: number,
  from: AvatarPose,
  random: () => number,
  cycles = 6,
): AvatarScheduleSegment[] {
  const segments: AvatarScheduleSegment[] = [];
  let time = start;
  let pose = from;
  for (const name of drawClips(pool, random, cycles)) {
    const clip = avatarClip(name);
    const to = avatarClipPose(clip, 0);
    const near = withoutWholeTurns(pose, to);
    if (needsBridge(near, to)) {
      segments.push({ start: time, duration: AVATAR_BRIDGE.duration, from: near, to });
      time += AVATAR_BRIDGE.duration;
    }
    segments.push({ start: time, duration: clip.duration, clip: name });
    time += clip.duration;
    pose = avatarClipPose(clip, clip.duration);
  }
  return segments;
}

/** No clip follows itself, unless the pool has no other. */
function drawClips(pool: readonly string[], random: () => number, cycles: number): string[] {
  const mayRepeat = new Set(pool).size < 2;
  const drawn: string[] = [];
  for (let cycle = 0; cycle < cycles; cycle += 1) {
    const bag = [...pool];
    while (bag.length > 0) {
      const places = bag.flatMap((name, at) => (mayRepeat || name !== drawn.at(-1) ? [at] : []));
      if (places.length === 0) break;
      drawn.push(...bag.splice(places[Math.floor(random() * places.length)]!, 1));
    }
  }
  return drawn;
}

/** After a spin the body is upright again: it must not turn all the way back. */
function withoutWholeTurns(pose: AvatarPose, target: AvatarPose): AvatarPose {
  const near = (angle: "pitch" | "yaw" | "roll") =>
    pose[angle] - 360 * Math.round((pose[angle] - target[angle]) / 360);
  return { ...pose, pitch: near("pitch"), yaw: near("yaw"), roll: near("roll") };
}

function needsBridge(from: AvatarPose, to: AvatarPose): boolean {
  const gap = (field: keyof AvatarPose) => Math.abs(from[field] - to[field]);
  return (
    Math.max(gap("pitch"), gap("yaw"), gap("roll")) > 1 ||
    Math.max(gap("x"), gap("y")) > 0.01 ||
    gap("zoom") > 0.005 ||
    gap("lid") > 0.05
  );
}

export function avatarSchedulePose(
  segments: readonly AvatarScheduleSegment[],
  seconds: number,
): AvatarPose {
  "worklet";
  let segment = segments[0];
  if (!segment) return AVATAR_REST_POSE;
  for (const next of segments) {
    if (next.start > seconds) break;
    segment = next;
  }
  const time = Math.min(Math.max(seconds - segment.start, 0), segment.duration);
  if ("clip" in segment) return avatarClipPose(avatarClip(segment.clip), time);
  const { from, to } = segment;
  const eased = avatarEase(AVATAR_BRIDGE.curve, time / segment.duration);
  const mix = (field: keyof AvatarPose) => from[field] + (to[field] - from[field]) * eased;
  return {
    pitch: mix("pitch"),
    yaw: mix("yaw"),
    roll: mix("roll"),
    x: mix("x"),
    y: mix("y"),
    zoom: mix("zoom"),
    lid: mix("lid"),
  };
}
