/*
 * Describes avatar movements as tracks of timed keys and works out the pose of a clip at a given
 * moment. avatarClip finds a clip by name, and avatarClipPose samples all its tracks at the same
 * time, filling in rest values for what is absent. Blinks are stored only as starting times and
 * join the lid track in the finished pose. No state is kept here between calls, so a pose depends
 * on the clip and the time alone.
 */
import {
  type AvatarCurve,
  avatarEase,
  type AvatarTrack,
  avatarTrackValue,
  DEFAULT_EASE,
} from "./track.ts";

export interface AvatarPose {
  /** In degrees: looking down, looking to the viewer's right, and turning clockwise. */
  pitch: number;
  yaw: number;
  /**
   * May go beyond a full turn: the spin clip reaches 368 and ends at 360, which looks like 0 but
   * isn't the same number.
   */
  roll: number;
  /** In avatar sizes, to the right and down. */
  x: number;
  y: number;
  /**
   * A factor, so its rest value is 1, where everything else rests at 0.
   */
  zoom: number;
  /** 0 is open, 1 is shut. */
  lid: number;
}

/** Times are in seconds. What a clip has no track for stays at rest. */
export interface AvatarClip {
  /**
   * avatarClipPose doesn't look at this, so moving on to another clip in time is up to the caller.
   */
  duration: number;
  /** Pitch, yaw and roll. */
  rotation?: AvatarTrack;
  position?: AvatarTrack;
  /**
   * One number per key, but still in a list, as tracks hold lists throughout.
   */
  zoom?: AvatarTrack;
  /**
   * How far the lids are shut apart from blinks, for example 0.3 for the narrowed eyes in "lean".
   */
  lids?: AvatarTrack;
  /** When each blink begins. */
  blinks?: readonly number[];
}

// oxfmt-ignore
export const AVATAR_REST_POSE: AvatarPose = { pitch: 0, yaw: 0, roll: 0, x: 0, y: 0, zoom: 1, lid: 0 };

/** The way from one pose to another that doesn't meet it. */
export const AVATAR_BRIDGE = { duration: 0.6, curve: DEFAULT_EASE };

/**
 * Seconds for each half. A blink lasts 0.22 in all, so it must begin at least that long before its
 * clip ends, or the eyes are still partly shut at the end.
 */
const BLINK = { close: 0.08, open: 0.14 };
const NO_CLIP: AvatarClip = { duration: 0 };

const snap: AvatarCurve = [0.35, 0.1, 0.25, 1];
/**
 * Stands on the last rotation key before the return to rest in each clip that moves. It differs
 * from pirouette only in the final 1.06.
 */
const overshoot: AvatarCurve = [0.4, 0, 0.3, 1.06];
const pirouette: AvatarCurve = [0.4, 0, 0.3, 1];

/** Every clip begins and ends at rest, so that any one can follow any other. */
// oxfmt-ignore
export const AVATAR_CLIPS: Readonly<Record<string, AvatarClip>> = {
  tilt: {
    duration: 3,
    blinks: [1],
    rotation: [
      [0, [0, 0, 0]], [0.5, [-14, 20, 16]], [0.75, [-12, 17, 15]], [1.3, [12, -22, -15]],
      [1.55, [10, -19, -14]], [2.1, [-6, 10, 9]], [2.3, [-5, 8, 8], overshoot], [3, [0, 0, 0]],
    ],
    position: [
      [0, [0, 0]], [0.5, [0.06, 0]], [0.75, [0.055, 0]], [1.3, [-0.06, 0]],
      [1.55, [-0.055, 0]], [2.1, [0.03, 0]], [2.3, [0.025, 0], overshoot], [3, [0, 0]],
    ],
  },
  scan: {
    duration: 3.1,
    blinks: [0.95],
    rotation: [
      [0, [0, 0, 0]], [0.45, [5, -38, -7]], [0.7, [6, -34, -6]], [1.3, [5, 38, 7]],
      [1.55, [6, 34, 6]], [2.15, [-20, -22, -9]], [2.4, [-18, -19, -8], overshoot], [3.1, [0, 0, 0]],
    ],
    position: [
      [0, [0, 0]], [0.45, [-0.06, 0]], [0.7, [-0.055, 0]], [1.3, [0.06, 0]],
      [1.55, [0.055, 0]], [2.15, [-0.03, -0.02]], [2.4, [-0.028, -0.02], overshoot], [3.1, [0, 0]],
    ],
  },
  lean: {
    duration: 3.5,
    blinks: [1.7],
    rotation: [
      [0, [0, 0, 0]], [0.5, [24, -28, -5]], [0.65, [25, -24, -4]], [1.25, [26, 26, 4]],
      [1.4, [25, 22, 4]], [1.95, [24, -24, -4]], [2.1, [24, -20, -3]], [2.7, [22, 24, 4], overshoot],
      [3.5, [0, 0, 0]],
    ],
    position: [[0, [0, 0]], [0.5, [0, 0.08]], [2.7, [0, 0.08], overshoot], [3.5, [0, 0]]],
    zoom: [[0, [1]], [0.5, [1.12]], [2.7, [1.12], overshoot], [3.5, [1]]],
    lids: [[0, [0]], [0.5, [0.3]], [2.7, [0.3]], [3.3, [0]]],
  },
  glance: {
    duration: 2.8,
    blinks: [1.6],
    rotation: [
      [0, [0, 0, 0], snap], [0.4, [-30, 0, 0]], [0.65, [-28, 4, -2]], [1.15, [-24, 30, -12]],
      [1.4, [-22, 27, -11]], [1.95, [10, -16, 7]], [2.15, [9, -14, 6], overshoot], [2.8, [0, 0, 0]],
    ],
    position: [
      [0, [0, 0], snap], [0.4, [0, -0.05]], [0.65, [0, -0.05]], [1.15, [0.04, -0.04]],
      [1.4, [0.04, -0.04]], [1.95, [-0.03, 0.02]], [2.15, [-0.03, 0.02], overshoot], [2.8, [0, 0]],
    ],
  },
  bob: {
    duration: 3,
    blinks: [1.2],
    rotation: [
      [0, [0, 0, 0]], [0.5, [10, -20, -12]], [1, [0, 0, 0]], [1.5, [10, 20, 12]],
      [2, [0, 0, 0]], [2.5, [10, -16, -10], overshoot], [3, [0, 0, 0]],
    ],
    position: [
      [0, [0, 0]], [0.5, [-0.05, 0.08]], [1, [0, 0]], [1.5, [0.05, 0.08]],
      [2, [0, 0]], [2.5, [-0.04, 0.08]], [3, [0, 0]],
    ],
  },
  peer: {
    duration: 2.8,
    blinks: [1.05],
    rotation: [
      [0, [0, 0, 0]], [0.5, [6, 40, 10]], [0.75, [5, 36, 9]], [1.25, [-12, 32, 6]],
      [1.45, [-11, 30, 6]], [1.95, [8, 38, 10]], [2.15, [7, 35, 9], overshoot], [2.8, [0, 0, 0]],
    ],
    position: [[0, [0, 0]], [0.5, [0.12, 0]], [2.15, [0.11, 0], overshoot], [2.8, [0, 0]]],
    zoom: [[0, [1]], [0.5, [1.08]], [2.15, [1.08], overshoot], [2.8, [1]]],
    lids: [[0, [0]], [0.5, [0.2]], [1.25, [0]], [1.95, [0.2]], [2.6, [0]]],
  },
  spin: {
    duration: 2.8,
    blinks: [2.3],
    rotation: [
      [0, [0, 0, 0]], [0.35, [-8, 0, -14], pirouette], [1.15, [-14, 0, 368]], [1.45, [-12, 0, 360]],
      [1.95, [-20, -24, 352]], [2.15, [-18, -21, 353], overshoot], [2.8, [0, 0, 360]],
    ],
    position: [[0, [0, 0]], [0.35, [0, 0.03]], [0.75, [0, -0.08]], [1.15, [0, 0]]],
  },
  still: { duration: 5 },
  rest: { duration: 5, blinks: [2.4] },
  hold: { duration: 6.5, blinks: [3.6] },
  blink: { duration: 5.5, blinks: [2, 2.36] },
};

/** What a schedule draws from. A clip that stands there twice comes twice as often. */
// oxfmt-ignore
export const AVATAR_CLIP_POOLS = {
  working: ["tilt", "tilt", "scan", "scan", "lean", "lean", "glance", "glance", "bob", "bob", "peer", "peer", "spin"],
  idle: ["rest", "hold", "blink"],
  compactIdle: ["rest", "hold"],
  settling: ["still"],
  thinking: ["still"],
} as const;

/**
 * An unknown name gives an empty clip of duration 0. The check for an own property keeps names
 * such as "constructor" from finding something inherited.
 */
export function avatarClip(name: string): AvatarClip {
  "worklet";
  return Object.hasOwn(AVATAR_CLIPS, name) ? AVATAR_CLIPS[name]! : NO_CLIP;
}

/**
 * How far the blinks alone shut the eyes at this time, from the starting times in the clip. Being
 * called from a worklet, it needs the directive as well.
 */
function authoredBlink(blinks: readonly number[] | undefined, time: number): number {
  "worklet";
  let shut = 0;
  for (const start of blinks ?? []) {
    const since = time - start;
    // Blinks that haven't begun or are already over add nothing. In the "blink" clip the first
    // ends at 2.22, so the eyes are open again before the second begins at 2.36.
    if (since < 0 || since > BLINK.close + BLINK.open) continue;
    // For a blink that starts at 1, time 1.04 is halfway through closing, and 1.15 is halfway
    // through opening.
    const closure =
      since <= BLINK.close
        ? avatarEase(DEFAULT_EASE, since / BLINK.close)
        : 1 - avatarEase(DEFAULT_EASE, (since - BLINK.close) / BLINK.open);
    // The larger value, not the sum, so that overlapping blinks can't add up to more than shut.
    shut = Math.max(shut, closure);
  }
  return shut;
}

export function avatarClipPose(clip: AvatarClip, time: number): AvatarPose {
  "worklet";
  // The empty list stands in for an absent track, and the defaults then supply the rest pose.
  const [pitch = 0, yaw = 0, roll = 0] = avatarTrackValue(clip.rotation, time) ?? [];
  const [x = 0, y = 0] = avatarTrackValue(clip.position, time) ?? [];
  const [zoom = 1] = avatarTrackValue(clip.zoom, time) ?? [];
  const [lid = 0] = avatarTrackValue(clip.lids, time) ?? [];
  // The more closed of the two wins. During "lean" the lids stay at 0.3, shut fully for the blink
  // at 1.7 and come back to 0.3, not to open.
  return { pitch, yaw, roll, x, y, zoom, lid: Math.max(lid, authoredBlink(clip.blinks, time)) };
}
