import { isRunWorking } from "../../runs/run-status.ts";
import type { AvatarMotionMode } from "../motion-mode.ts";

export type AvatarLifeState = "idle" | "working" | "thinking";

/** No clock at all; a body at rest whose eyes blink; or wide awake. */
export type AvatarClockMode = "still" | "parked" | "running";

/** How long an avatar goes on moving after its bot's work, to come to rest. */
export const AVATAR_SETTLE_MS = 1400;
export const AVATAR_STILL_MAX_SIZE = 24;

export function avatarLifeState(status: string | undefined, composing = false): AvatarLifeState {
  if (!isRunWorking(status)) return "idle";
  return composing ? "thinking" : "working";
}

export interface AvatarCircumstances {
  mode: AvatarMotionMode;
  onScreen: boolean;
  /** A photo has none. */
  hasEyes: boolean;
  size: number;
  state: AvatarLifeState;
  settling: boolean;
  reducedMotion: boolean;
}

export function avatarClock(circumstances: AvatarCircumstances): AvatarClockMode {
  const { mode, onScreen, hasEyes, size, state, settling, reducedMotion } = circumstances;
  if (mode === "static" || !onScreen || !hasEyes || size <= AVATAR_STILL_MAX_SIZE) return "still";
  // Not "parked": a parked avatar hardly moves, but its clock wakes the device for every frame.
  if (reducedMotion) return "still";
  if (state !== "idle" || settling || mode === "running") return "running";
  return mode === "live" ? "parked" : "still";
}
