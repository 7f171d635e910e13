import { type AvatarCurve, type AvatarTrack, avatarTrackValue } from "./track.ts";

/** Taps play them in this order. */
export const AVATAR_POKES = ["spin", "bounce", "nod"] as const;
export type AvatarPoke = (typeof AVATAR_POKES)[number];

export const AVATAR_POKE_SECONDS = { spin: 0.8, bounce: 0.7, nod: 0.7 };

const leap: AvatarCurve = [0.2, 0.6, 0.4, 1];

/** Over the poke's progress from 0 to 1: rotate, translateY, scaleY and eyeY. */
const POKE_KEYS: Record<AvatarPoke, AvatarTrack> = {
  spin: [
    [0, [-360, 0, 1, 0], [0.35, 0, 0.6, 0.55]],
    [0.45, [-170, -0.07, 1.04, -6], [0.3, 0.45, 0.25, 1.1]],
    [1, [0, 0, 1, 0]],
  ],
  bounce: [
    [0, [0, 0, 1, 0]],
    [0.12, [0, 0.02, 0.86, 4], leap],
    [0.4, [0, -0.15, 1.03, -6], [0.6, 0, 0.8, 0.4]],
    [0.64, [0, 0.02, 0.84, 3], leap],
    [0.8, [0, -0.04, 1.03, -1]],
    [1, [0, 0, 1, 0]],
  ],
  nod: [
    [0, [0, 0, 1, 0], [0.3, 0, 0.3, 1]],
    [0.26, [0, 0.05, 0.92, 16]],
    [0.48, [0, -0.01, 1.02, -3]],
    [0.7, [0, 0.025, 0.96, 8]],
    [1, [0, 0, 1, 0]],
  ],
};

/** What a poke adds to a frame. Before its start and after its end that changes nothing. */
export function avatarPokeFrame(poke: AvatarPoke, progress: number) {
  "worklet";
  const values = progress > 0 && progress < 1 ? avatarTrackValue(POKE_KEYS[poke], progress) : [];
  const [rotate = 0, translateY = 0, scaleY = 1, eyeY = 0] = values ?? [];
  return { rotate, translateY, scaleY, eyeY };
}
