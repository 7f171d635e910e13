import { avatarClip, type AvatarPose } from "./clips.ts";
import { AVATAR_TYPING_DOTS, smoothStep } from "./dots.ts";
import { type AvatarPoke, avatarPokeFrame } from "./pokes.ts";
import { avatarSchedulePose, type AvatarScheduleSegment } from "./schedule.ts";

export interface AvatarFrame {
  /** In degrees, clockwise. */
  rotate: number;
  /** In avatar sizes. */
  translateX: number;
  translateY: number;
  scaleX: number;
  scaleY: number;
  /** In motion units from where the eyes rest. */
  eyeX: number;
  eyeY: number;
  /** The share of their height that the eyes have. */
  lid: number;
}

/** So many lie across an avatar, whatever its size. */
export const AVATAR_MOTION_UNITS = 100;
export const AVATAR_EYE_REACH = { x: 34, y: 36 };
export const AVATAR_LID_CLOSE = 0.9;
const TURN_NARROWING = 0.16;
const RESTING_BLINK = { close: 0.1, open: 0.22 };
/** At the end of the morph the body is as small as one thinking dot. */
const MORPH_SHRINK = 1 - (2 * AVATAR_TYPING_DOTS.radius) / AVATAR_MOTION_UNITS;

/** A flat body seems to turn by getting narrower while its eyes move. `awake` fades all that in. */
export function avatarFrame(pose: AvatarPose, awake: number): AvatarFrame {
  "worklet";
  const turn = Math.sin((pose.yaw * Math.PI) / 180);
  const nod = Math.sin((pose.pitch * Math.PI) / 180);
  return {
    rotate: pose.roll * awake,
    translateX: pose.x * pose.zoom * 0.5 * awake,
    translateY: pose.y * pose.zoom * 0.5 * awake,
    scaleX: 1 + (pose.zoom * (1 - TURN_NARROWING * Math.abs(turn)) - 1) * awake,
    scaleY: 1 + (pose.zoom * (1 - TURN_NARROWING * Math.abs(nod)) - 1) * awake,
    eyeX: turn * AVATAR_EYE_REACH.x * awake,
    eyeY: nod * AVATAR_EYE_REACH.y * awake,
    lid: 1 - AVATAR_LID_CLOSE * pose.lid * awake,
  };
}

/** How far the slow blink of a resting avatar has shut its eyes. */
export function avatarRestingBlink(seconds: number): number {
  "worklet";
  const { close, open } = RESTING_BLINK;
  if (seconds <= 0 || seconds >= close + open) return 0;
  return seconds < close
    ? (1 - Math.cos((Math.PI * seconds) / close)) / 2
    : (1 + Math.cos((Math.PI * (seconds - close)) / open)) / 2;
}

function restingClosure(schedule: readonly AvatarScheduleSegment[], seconds: number): number {
  "worklet";
  let shut = 0;
  for (const segment of schedule) {
    if (segment.start > seconds) break;
    if (!("clip" in segment)) continue;
    for (const blink of avatarClip(segment.clip).blinks ?? []) {
      shut = Math.max(shut, avatarRestingBlink(seconds - segment.start - blink));
    }
  }
  return shut;
}

/** The life of one avatar at one moment. */
export interface AvatarMoment {
  seconds: number;
  /** Whether the seconds go on. A clock may stop in the middle of a blink. */
  isLive: boolean;
  awake: number;
  morph: number;
  schedule: readonly AvatarScheduleSegment[];
  poke: AvatarPoke | null;
  pokeProgress: number;
}

export interface LiveFrame {
  frame: AvatarFrame;
  /** How far the body has turned into the thinking dots. */
  grow: number;
}

export function morphGrow(morph: number): number {
  "worklet";
  return smoothStep(0, 1, morph);
}

/** The clip, the resting blink, the poke and the morph, all in one. */
export function liveFrame(moment: AvatarMoment): LiveFrame {
  "worklet";
  const { seconds, isLive, awake, morph, schedule, poke, pokeProgress } = moment;
  const frame = avatarFrame(avatarSchedulePose(schedule, seconds), awake);
  if (isLive && awake < 1) {
    frame.lid = Math.min(frame.lid, 1 - AVATAR_LID_CLOSE * restingClosure(schedule, seconds));
  }
  if (poke) {
    const extra = avatarPokeFrame(poke, pokeProgress);
    frame.rotate += extra.rotate;
    frame.translateY += extra.translateY;
    frame.scaleY *= extra.scaleY;
    frame.eyeY += extra.eyeY;
  }
  const grow = morphGrow(morph);
  frame.scaleX *= 1 - MORPH_SHRINK * grow;
  frame.scaleY *= 1 - MORPH_SHRINK * grow;
  return { frame, grow };
}

/** The eyes go when the body is halfway to being the thinking dots. */
export function eyeState({ frame, grow }: LiveFrame) {
  "worklet";
  return { x: frame.eyeX, y: frame.eyeY, lid: frame.lid, hidden: grow >= 0.5 };
}
