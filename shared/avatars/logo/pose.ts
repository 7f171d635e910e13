import type { LogoAvatarActivity } from "../../thread/activity.ts";

/** Lengths are those of the mascot's square of 100 by 100. */
export interface LogoFrame {
  eyeX: number;
  eyeY: number;
  /** Both are factors of the eyes' height. */
  lid: number;
  blink: number;
  bodyY: number;
  bodyScale: number;
  /** The line that is being read. */
  pageX: number;
  pageY: number;
  /** The keys' opacity, and how far they are pressed. */
  keyLeft: number;
  keyRight: number;
  keyLeftY: number;
  keyRightY: number;
  pointerX: number;
  pointerY: number;
  /** The opacity of the box on the screen. */
  selection: number;
}

// oxfmt-ignore
const atRest: LogoFrame = {
  eyeX: 0, eyeY: 0, lid: 1, blink: 1, bodyY: 0, bodyScale: 1, pageX: 0, pageY: 0,
  keyLeft: 0.7, keyRight: 0.7, keyLeftY: 0, keyRightY: 0, pointerX: 0, pointerY: 0, selection: 0,
};

const poses: Partial<Record<LogoAvatarActivity, Partial<LogoFrame>>> = {
  reading: { eyeX: -10, eyeY: -5, lid: 0.76 },
  writing: { eyeY: 10, lid: 0.62 },
  thinking: { eyeX: -3, eyeY: -4, lid: 0.8 },
  computer: { lid: 1.12 },
  waiting: { lid: 0.9 },
  error: { lid: 0.68 },
};

/** Whether anything moves while the bot does this. */
export function isLogoActivityMoving(
  activity: LogoAvatarActivity,
): activity is Exclude<LogoAvatarActivity, "waiting" | "error"> {
  "worklet";
  return activity !== "waiting" && activity !== "error";
}

/** The still frame of an activity. Apart from motion.ts, which a still mascot needn't load. */
export function logoAvatarPose(activity: LogoAvatarActivity, side: 1 | -1): LogoFrame {
  "worklet";
  const frame = { ...atRest, ...poses[activity] };
  if (activity === "thinking") frame.eyeX *= side;
  return frame;
}
