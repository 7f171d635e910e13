/** How a row of three dots breathes while a bot works, and flashes while it writes. */
const PHOTO_PULSE = {
  working: { period: 2200, lag: 0.2, rise: 1, low: 0.35, high: 0.85 },
  typing: { period: 1000, lag: 0.16, rise: 0.6, low: 0.3, high: 1 },
};

/** The opacity of a dot at a time in milliseconds. It is computed on the display thread. */
export function avatarPhotoDot(slot: 0 | 1 | 2, ms: number, typing: boolean): number {
  "worklet";
  const { period, lag, rise, low, high } = PHOTO_PULSE[typing ? "typing" : "working"];
  const turn = ms / period - slot * lag;
  const phase = turn - Math.floor(turn);
  const bump = phase < rise ? (1 - Math.cos((2 * Math.PI * phase) / rise)) / 2 : 0;
  return low + (high - low) * bump;
}
