export const MIN_SCALE = 1;
export const MAX_SCALE = 5;
export const DOUBLE_TAP_SCALE = 2.5;
/** A pinch that ends at this scale or below returns to rest. */
export const REST_SCALE = 1.02;

export function clampScale(scale: number): number {
  "worklet";
  return Math.min(MAX_SCALE, Math.max(MIN_SCALE, scale));
}

/** Along one axis. The picture's edge never leaves the stage's, and one that fits stays centred. */
export function clampOffset(offset: number, length: number, scale: number, stage: number): number {
  "worklet";
  const most = Math.max(0, (length * scale - stage) / 2);
  return Math.min(most, Math.max(-most, offset));
}
