// A worklet takes what it calls along at the moment when it is defined. Every function here
// therefore stands below those that it calls.
import type { LogoAvatarActivity } from "../../thread/activity.ts";
import { isLogoActivityMoving, logoAvatarPose, type LogoFrame } from "./pose.ts";
import type { LogoAvatarTraits } from "./traits.ts";

/** From progress 0 to 1, with the same value at both ends. */
export type LogoTrack = readonly (readonly [progress: number, value: number])[];

// oxfmt-ignore
export const LOGO_AVATAR_MOTION_TRACKS = {
  blink: [[0, 1], [0.3125, 0.06], [0.4375, 0.06], [1, 1]],
  breathe: [[0, 1], [0.5, 1.005], [1, 1]],
  idleX: [[0, 0], [0.66, 0], [0.7, 4], [0.78, 4], [0.82, 0], [1, 0]],
  idleY: [[0, 0], [0.66, 0], [0.7, -2], [0.78, -2], [0.82, 0], [1, 0]],
  readingX: [[0, 0], [0.06, 0], [0.24, 20], [0.28, 20], [0.34, 0], [0.38, 0], [0.54, 20], [0.58, 20], [0.64, 0], [0.68, 0], [0.84, 20], [0.88, 20], [0.96, 0], [1, 0]],
  readingY: [[0, 0], [0.28, 0], [0.34, 5], [0.58, 5], [0.64, 10], [0.88, 10], [0.96, 0], [1, 0]],
  readingLid: [[0, 0.76], [0.88, 0.76], [0.92, 0.06], [0.94, 0.06], [0.98, 0.76], [1, 0.76]],
  pageX: [[0, 0], [0.06, 0], [0.24, 37], [0.28, 37], [0.34, 0], [0.38, 0], [0.54, 37], [0.58, 37], [0.64, 0], [0.68, 0], [0.84, 37], [0.88, 37], [0.96, 0], [1, 0]],
  pageY: [[0, 0], [0.28, 0], [0.34, 3], [0.58, 3], [0.64, 6], [0.88, 6], [0.96, 0], [1, 0]],
  writingY: [[0, 0], [0.1, 0], [0.18, 3], [0.26, 0], [0.56, 0], [0.64, 6], [0.74, 0], [1, 0]],
  bodyY: [[0, 0], [0.1, 0], [0.18, 0.9], [0.26, 0], [0.56, 0], [0.64, 1.4], [0.74, 0], [1, 0]],
  keyLeft: [[0, 0.7], [0.1, 0.7], [0.18, 1], [0.26, 0.7], [1, 0.7]],
  keyRight: [[0, 0.7], [0.56, 0.7], [0.64, 1], [0.74, 0.7], [1, 0.7]],
  keyLeftY: [[0, 0], [0.1, 0], [0.18, 1], [0.26, 0], [1, 0]],
  keyRightY: [[0, 0], [0.56, 0], [0.64, 1], [0.74, 0], [1, 0]],
  thinkingX: [[0, 0], [0.08, 0], [0.24, -9], [0.4, -9], [0.56, -5], [0.65, -5], [0.82, 0], [0.9, 0], [1, 0]],
  thinkingY: [[0, -2], [0.08, -2], [0.24, -8], [0.4, -8], [0.56, -11], [0.65, -11], [0.82, -3], [0.9, -3], [1, -2]],
  thinkingLid: [[0, 1], [0.08, 1], [0.24, 0.8], [0.4, 0.8], [0.56, 0.68], [0.65, 0.68], [0.82, 0.9], [0.9, 0.9], [1, 1]],
  computerX: [[0, -10], [0.08, -10], [0.18, 10], [0.34, 10], [0.48, -8], [0.76, -8], [0.92, -10], [1, -10]],
  computerY: [[0, -3], [0.34, -3], [0.48, 6], [0.76, 6], [0.92, -3], [1, -3]],
  pointerX: [[0, 0], [0.08, 0], [0.18, 18], [0.34, 18], [0.48, 7], [0.76, 7], [0.92, 0], [1, 0]],
  pointerY: [[0, 0], [0.34, 0], [0.48, 2], [0.76, 2], [0.92, 0], [1, 0]],
  selection: [[0, 0], [0.5, 0], [0.56, 0.85], [0.76, 0.85], [0.84, 0], [1, 0]],
} satisfies Record<string, LogoTrack>;

/**
 * In milliseconds from the beginning of a blink round, in rising order and further apart than one
 * blink lasts.
 */
const BLINK_STARTS_THREE = [4100, 11_500, 20_000];
const BLINK_STARTS_FOUR = [3200, 8900, 14_200, 21_100];
const BLINK_MS = 160;

/** Where a time lies in its period, from 0 up to 1. That holds for negative times too. */
function phase(elapsed: number, delay: number, period: number): number {
  "worklet";
  // The remainder keeps the sign of a negative time, so the period is added and the remainder
  // taken again: -6240 in 24,000 becomes 17,760, which is 0.74.
  return ((((elapsed - delay) % period) + period) % period) / period;
}

/** The Bézier curve with the control points (x1, 0) and (x2, 1). */
function ease(value: number, x1: number, x2: number): number {
  "worklet";
  if (value <= 0) return 0;
  if (value >= 1) return 1;
  let low = 0;
  let high = 1;
  // The time along the curve rises with t, so halving finds the t that belongs to the value.
  // Twenty rounds narrow it down to about a millionth.
  for (let halving = 0; halving < 20; halving += 1) {
    const t = (low + high) / 2;
    if (3 * (1 - t) * (1 - t) * t * x1 + 3 * (1 - t) * t * t * x2 + t * t * t < value) low = t;
    else high = t;
  }
  const t = (low + high) / 2;
  // The height of the curve at that t. The first control point has height 0 and so adds no term.
  return 3 * (1 - t) * t * t + t * t * t;
}

/**
 * Finds the stretch that the progress lies in and eases between its two keys. The keys must rise
 * in time.
 */
function sample(track: LogoTrack, progress: number, isBlink = false): number {
  "worklet";
  for (let index = 1; index < track.length; index += 1) {
    const [end, to] = track[index]!;
    // A progress right on a key belongs to the stretch that ends there.
    if (progress > end) continue;
    const [start, from] = track[index - 1]!;
    // Many stretches hold still. They skip the search and return the exact value.
    if (from === to) return from;
    const amount = (progress - start) / (end - start);
    // The blink's curve is symmetric: half the time is half the way. The other one starts fast and
    // settles slowly, with about 0.73 of the way done at half time.
    return from + (to - from) * (isBlink ? ease(amount, 0.42, 0.58) : ease(amount, 0.45, 0.25));
  }
  return track[track.length - 1]![1];
}

function blinkAt(traits: LogoAvatarTraits, elapsedMs: number): number {
  "worklet";
  // Blinks have a round of their own, apart from the activity's period, so they don't fall on the
  // same point of every loop unless the two lengths fit.
  const time = phase(elapsedMs, traits.blinkDelayMs, traits.blinkMs) * traits.blinkMs;
  const starts = traits.blinkVariant === "three" ? BLINK_STARTS_THREE : BLINK_STARTS_FOUR;
  const start = starts.find((each) => each <= time && time <= each + BLINK_MS);
  // Between blinks the eyes are fully open. The track also begins and ends at 1, so there is no
  // jump.
  if (start === undefined) return 1;
  return sample(LOGO_AVATAR_MOTION_TRACKS.blink, (time - start) / BLINK_MS, true);
}

/** A new record at every call. `reduced` gives the activity's still frame. */
export function logoAvatarFrame(
  activity: LogoAvatarActivity,
  traits: LogoAvatarTraits,
  elapsedMs: number,
  reduced = false,
): LogoFrame {
  "worklet";
  const frame = logoAvatarPose(activity, traits.side);
  // This has to come before the periods are read, as only moving activities get that far.
  // Otherwise the pose is the start, and fields not set below keep its values.
  if (reduced || !isLogoActivityMoving(activity)) return frame;
  frame.blink = blinkAt(traits, elapsedMs);
  const period = traits.periods[activity];
  // The negative delay moves the avatar ahead by its share of the period, so that avatars with
  // other phases are out of step. With phase 0.46324 and a period of 6000 it is 2779.44 ms ahead.
  const progress = phase(elapsedMs, -Math.round(period * traits.phase * 1000) / 1000, period);
  // All tracks of an activity are read at one progress, which keeps eyes, hands and props
  // together.
  const at = (track: keyof typeof LOGO_AVATAR_MOTION_TRACKS) =>
    sample(LOGO_AVATAR_MOTION_TRACKS[track], progress);
  switch (activity) {
    case "idle":
      frame.bodyScale = at("breathe");
      // The side is 1 or -1 and mirrors the glance. Only the horizontal part is turned.
      frame.eyeX = at("idleX") * traits.side;
      frame.eyeY = at("idleY");
      break;
    case "working":
      frame.bodyScale = at("breathe");
      break;
    case "reading":
      // Adding keeps the eyes' place in the still pose as the origin, while a plain assignment
      // replaces it. At 0.26 the track gives 20 and the frame 10, from a start of -10.
      frame.eyeX += at("readingX");
      frame.eyeY += at("readingY");
      // The lids close around 0.93, while the eyes travel back to the top of the page between 0.88
      // and 0.96.
      frame.lid = at("readingLid");
      frame.pageX = at("pageX");
      frame.pageY = at("pageY");
      break;
    case "writing":
      frame.eyeY += at("writingY");
      // The body dips at 0.18 and 0.64, just when the left and the right key are pressed.
      frame.bodyY = at("bodyY");
      frame.keyLeft = at("keyLeft");
      frame.keyRight = at("keyRight");
      frame.keyLeftY = at("keyLeftY");
      frame.keyRightY = at("keyRightY");
      break;
    case "thinking":
      frame.eyeX += at("thinkingX") * traits.side;
      frame.eyeY += at("thinkingY");
      frame.lid = at("thinkingLid");
      break;
    case "computer":
      frame.eyeX = at("computerX");
      frame.eyeY = at("computerY");
      frame.pointerX = at("pointerX");
      frame.pointerY = at("pointerY");
      // The selection grows only from 0.5 on, after the pointer has come to rest at 0.48, and
      // fades once the pointer leaves at 0.76.
      frame.selection = at("selection");
      break;
  }
  return frame;
}
