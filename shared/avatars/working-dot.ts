export interface WorkingDotMetrics {
  diameter: number;
  /** How far the dot lies from the edges of the avatar. */
  inset: number;
  /** The gap that is cut out of the avatar around it. */
  ring: number;
}

export function avatarWorkingDot(size: number): WorkingDotMetrics {
  const ring = size * 0.046;
  if (size <= 40) return { diameter: 10, inset: 0.5, ring };
  if (size < 80) return { diameter: 12, inset: 0, ring };
  return { diameter: size < 96 ? 15 : 17, inset: 3, ring };
}
