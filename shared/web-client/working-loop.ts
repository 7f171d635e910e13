/** By the last digit of a bot's seed. */
export const WORKING_AVATAR_DURATIONS_MS: readonly number[] = [
  1800, 1350, 1600, 2400, 2400, 1350, 1100, 1350, 1600, 1350,
];

export function workingAvatarDuration(seed: number): number {
  "worklet";
  return WORKING_AVATAR_DURATIONS_MS[seed % 10] ?? 1800;
}

/** The units are those of whoever draws it. */
export interface WorkingAvatarFrame {
  translationX: number;
  translationY: number;
  scaleX: number;
  scaleY: number;
  rotation: number;
  eyeOffsetX: number;
  eyeOffsetY: number;
}

/** `swing` goes from 0 to 1 and back. */
function bodyMotion(seed: number, swing: number): Partial<WorkingAvatarFrame> {
  "worklet";
  switch (seed % 10) {
    case 0:
      return { translationY: 2 - 5 * swing, scaleX: 1.02 - 0.04 * swing };
    case 1:
      return {
        translationY: 2 - 5 * swing,
        scaleX: 1.04 - 0.08 * swing,
        scaleY: 0.96 + 0.09 * swing,
      };
    case 2:
    case 8:
      return { translationX: -1 + 2 * swing, rotation: -3 + 6 * swing };
    case 3:
    case 4:
      return { scaleX: 0.98 + 0.06 * swing, scaleY: 0.98 + 0.06 * swing, rotation: -4 + 8 * swing };
    case 5:
    case 9:
      return { scaleX: 1.04 - 0.08 * swing, scaleY: 0.96 + 0.08 * swing };
    case 6:
      return { scaleX: 0.96 + 0.1 * swing, scaleY: 0.96 + 0.1 * swing };
    default:
      return { rotation: -4 + 9 * swing };
  }
}

function eyeMotion(seed: number, angle: number) {
  "worklet";
  switch (seed % 4) {
    case 0:
      return { eyeOffsetX: 9 * Math.sin(angle), eyeOffsetY: 2 * Math.cos(angle) };
    case 1:
      return { eyeOffsetX: 7 * Math.cos(angle), eyeOffsetY: 4 * Math.sin(angle) };
    case 2:
      return { eyeOffsetX: 8 * Math.cos(angle), eyeOffsetY: 3 * Math.sin(angle) };
    default:
      return { eyeOffsetX: 6 * Math.sin(2 * angle), eyeOffsetY: 3 * Math.cos(2 * angle) };
  }
}

/**
 * A simple loop of a bot at work, for the service's other clients: this app plays the clips of
 * life/. Progress 0 and 1 give the same frame.
 */
export function workingAvatarFrame(seed: number, progress: number): WorkingAvatarFrame {
  "worklet";
  const angle = 2 * Math.PI * progress;
  const rest = { translationX: 0, translationY: 0, scaleX: 1, scaleY: 1, rotation: 0 };
  return { ...rest, ...bodyMotion(seed, (1 - Math.cos(angle)) / 2), ...eyeMotion(seed, angle) };
}
