export type DotSlot = 0 | 1 | 2;

/** Lengths are motion units, the period is in seconds, and lag and rise are shares of it. */
export const AVATAR_TYPING_DOTS = {
  spread: 34,
  radius: 8,
  lead: 3,
  lift: 4,
  period: 1.2,
  lag: 1 / 3,
  rise: 0.45,
  faint: 0.7,
};

/** The period is in milliseconds, lag and rise are shares of it, and low and high are opacities. */
type PhotoPulse = Record<"period" | "lag" | "rise" | "low" | "high", number>;

/** How a row of three dots breathes while a bot works, and flashes while it writes. */
const PHOTO_PULSE: Record<"working" | "typing", PhotoPulse> = {
  working: { period: 2200, lag: 0.2, rise: 1, low: 0.35, high: 0.85 },
  typing: { period: 1000, lag: 0.16, rise: 0.6, low: 0.3, high: 1 },
};

export function smoothStep(from: number, to: number, value: number): number {
  "worklet";
  const t = Math.min(Math.max((value - from) / (to - from), 0), 1);
  return t * t * (3 - 2 * t);
}

/** Up to 1 and down again within the width, and 0 for the rest of the cycle. */
function bump(phase: number, width: number): number {
  "worklet";
  return phase < width ? (1 - Math.cos((2 * Math.PI * phase) / width)) / 2 : 0;
}

function cycle(time: number, period: number, lag: number): number {
  "worklet";
  const turns = time / period - lag;
  return turns - Math.floor(turns);
}

/** In motion units from the middle of the avatar. */
export interface ThinkingDotFrame {
  x: number;
  y: number;
  radius: number;
  opacity: number;
}

/** One of the three dots that an avatar turns into as `morph` goes from 0 to 1. */
export function avatarThinkingDot(slot: DotSlot, seconds: number, morph: number): ThinkingDotFrame {
  "worklet";
  const { spread, radius, lead, lift, period, lag, rise, faint } = AVATAR_TYPING_DOTS;
  const out = smoothStep(0.25, 1, morph);
  const shown = slot === 1 ? smoothStep(0.5, 1, morph) : smoothStep(0.35, 0.9, morph);
  const leading = bump(cycle(seconds, period, slot * lag), rise) * out;
  return {
    x: (slot - 1) * spread * out,
    y: -lift * leading,
    radius: radius * (slot === 1 ? 1 : 0.6 + 0.4 * out) + lead * leading,
    opacity: shown * (1 - faint + faint * leading),
  };
}

/** The opacity of one of the three dots that stand in for a photo. */
export function avatarPhotoDot(slot: DotSlot, ms: number, typing: boolean): number {
  "worklet";
  const { period, lag, rise, low, high } = PHOTO_PULSE[typing ? "typing" : "working"];
  return low + (high - low) * bump(cycle(ms, period, slot * lag), rise);
}
