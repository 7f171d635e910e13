/*
 * Decides whether a mascot is drawn in plain views or by the animated component. The props come
 * down to two flags: still, when it should show its activity's pose, and running, when its clock
 * should count. Plain views serve until the first run. From then on the animated component stays
 * mounted and gets both flags, so a pause doesn't lose its clock.
 */
import { StyleSheet, View } from "react-native";
import { useReducedMotion } from "#platform/look/use-reduced-motion.ts";
import { isLogoActivityMoving, logoAvatarPose } from "#shared/avatars/logo/pose.ts";
import { logoAvatarTraits } from "#shared/avatars/logo/traits.ts";
import type { AvatarMotionMode } from "#shared/avatars/motion-mode.ts";
import type { LogoAvatarActivity } from "#shared/thread/activity.ts";
import { later } from "#ui/frame/later.tsx";
import { useAvatarOnScreen } from "../on-screen.tsx";
import { useEver } from "../use-ever.ts";
import { layerStyle, type WrapLayer } from "./layers.ts";
import { Mascot, MASCOT_DETAIL_SIZE, type MascotLook } from "./mascot.tsx";
import type { MovingMascotProps } from "./moving-mascot.tsx";

interface LogoAvatarProps {
  color?: string | undefined;
  identity?: string | undefined;
  size: number;
  activity: LogoAvatarActivity;
  motion: AvatarMotionMode;
}

export function LogoAvatar({ color, identity, size, activity, motion }: LogoAvatarProps) {
  // An empty identity falls through to the color as an undefined one does, which `??` would not
  // allow.
  const traits = logoAvatarTraits(identity || color || "default", color);
  const isReduced = useReducedMotion();
  const isOnScreen = useAvatarOnScreen();
  // A lazy mascot rests only while idle, so one that is reading can still move.
  const isResting =
    motion === "static" ||
    (motion === "lazy" && activity === "idle") ||
    !isLogoActivityMoving(activity);
  const isStill = isResting || isReduced || size < MASCOT_DETAIL_SIZE;
  // Being off screen stops the clock without making the mascot still, so it holds its last frame
  // instead of jumping to the pose.
  const isRunning = isOnScreen && !isStill;
  const hasMoved = useEver(isRunning);
  const look = { traits, size, activity };
  if (!hasMoved) return <StillMascot {...look} />;
  return <MovingMascot {...look} isStill={isStill} isRunning={isRunning} />;
}

function StillMascot({ traits, size, activity }: MascotLook) {
  const frame = logoAvatarPose(activity, traits.side);
  const layer: WrapLayer = (name, drawing) => (
    <View style={[StyleSheet.absoluteFill, layerStyle(name, frame, size)]}>{drawing}</View>
  );
  return <Mascot traits={traits} size={size} activity={activity} layer={layer} />;
}

/** It brings the animation library along, so it comes only once an avatar has to move. */
const MovingMascot = later<MovingMascotProps>(
  async () => (await import("./moving-mascot.tsx")).MovingMascot,
  StillMascot,
);
