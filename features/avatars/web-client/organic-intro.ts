// How a body comes into being, by the seconds since that began: a seed swells while droplets fly
// into it, bursts into its shape, and gets its face.
import { type Point, ring } from "./outline.ts";

export const INTRO = { burst: 0.195, face: 0.23, end: 0.78 };

export const seedCircle = (): Point[] =>
  ring((angle) => [16 * Math.cos(angle), 16 * Math.sin(angle)]);

export function introScale(seconds: number): number {
  if (seconds < INTRO.burst) return 0.75 + (0.45 * seconds) / INTRO.burst;
  const progress = Math.min(1, (seconds - INTRO.burst) / 0.56);
  return 1 - Math.exp(-6.2 * progress) * Math.cos(10.5 * progress) * 0.65;
}

export function introFaceScale(seconds: number): number {
  if (seconds < INTRO.face) return 0;
  const progress = Math.min(1, (seconds - INTRO.face) / 0.38);
  return 1 - Math.exp(-6.5 * progress) * Math.cos(9.5 * progress);
}

export interface Droplet {
  center: Point;
  /** Along its way, and across it. */
  radiusX: number;
  radiusY: number;
  /** In radians. */
  angle: number;
  opacity: number;
}

export const DROPLETS = [
  { angle: -0.75, distance: 48, radius: 6.5, opacity: 1, delay: 0, duration: 0.21 },
  { angle: 2.85, distance: 42, radius: 5.5, opacity: 0.9, delay: 0.018, duration: 0.21 },
  { angle: 0.95, distance: 64, radius: 5, opacity: 0.38, delay: 0.032, duration: 0.23 },
  { angle: -2.15, distance: 54, radius: 4.5, opacity: 0.75, delay: 0.024, duration: 0.22 },
  { angle: 1.85, distance: 50, radius: 6, opacity: 0.85, delay: 0.01, duration: 0.215 },
];

/** Those that are on their way. */
export const introDroplets = (seconds: number): Droplet[] =>
  DROPLETS.flatMap(({ angle, distance, radius, opacity, delay, duration }) => {
    const progress = (seconds - delay) / duration;
    if (progress <= 0 || progress >= 1) return [];
    const away = distance * (1 - progress ** 3);
    const stretch = 1 + 0.35 * Math.sin(Math.PI * progress);
    const grown = radius * Math.sin(0.85 * Math.PI * progress);
    const center = { x: 100 + Math.cos(angle) * away, y: 100 + Math.sin(angle) * away };
    return {
      center,
      radiusX: grown * stretch,
      radiusY: grown / Math.sqrt(stretch),
      angle,
      opacity,
    };
  });
