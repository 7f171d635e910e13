// A worklet takes what it calls along at the moment when it is defined. In this folder every
// function therefore stands below those that it calls.

/** The two control points of a cubic Bézier curve from (0, 0) to (1, 1). */
export type AvatarCurve = readonly [x1: number, y1: number, x2: number, y2: number];

/** Keys in the order of time. A key's curve eases the stretch to the next one. */
export type AvatarTrack = readonly (readonly [
  time: number,
  values: readonly number[],
  curve?: AvatarCurve,
])[];

export const DEFAULT_EASE: AvatarCurve = [0.45, 0, 0.55, 1];

function bezier(a: number, b: number, s: number): number {
  "worklet";
  return 3 * (1 - s) * (1 - s) * s * a + 3 * (1 - s) * s * s * b + s * s * s;
}

export function avatarEase(curve: AvatarCurve, progress: number): number {
  "worklet";
  const [x1, y1, x2, y2] = curve;
  let s = progress;
  for (let step = 0; step < 8; step += 1) {
    const slope = 3 * (1 - s) * (1 - s) * x1 + 6 * (1 - s) * s * (x2 - x1) + 3 * s * s * (1 - x2);
    if (Math.abs(slope) < 1e-6) break;
    s = Math.min(Math.max(s - (bezier(x1, x2, s) - progress) / slope, 0), 1);
  }
  return bezier(y1, y2, s);
}

/** Before its first key and after its last a track holds still. */
export function avatarTrackValue(
  track: AvatarTrack | undefined,
  time: number,
): readonly number[] | undefined {
  "worklet";
  if (!track?.[0]) return undefined;
  if (time <= track[0][0]) return track[0][1];
  for (let index = 1; index < track.length; index += 1) {
    const [end, to] = track[index]!;
    if (time > end) continue;
    const [start, from, curve] = track[index - 1]!;
    const eased = avatarEase(curve ?? DEFAULT_EASE, (time - start) / Math.max(end - start, 1e-9));
    return from.map((value, place) => value + ((to[place] ?? value) - value) * eased);
  }
  return track[track.length - 1]![1];
}
