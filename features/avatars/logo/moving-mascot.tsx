import type { ReactNode } from "react";
import { StyleSheet } from "react-native";
import Animated, {
  type DerivedValue,
  useAnimatedStyle,
  useDerivedValue,
} from "react-native-reanimated";
import { logoAvatarFrame } from "#shared/avatars/logo/motion.ts";
import type { LogoFrame } from "#shared/avatars/logo/pose.ts";
import { useAvatarClock } from "../use-avatar-clock.ts";
import { type LayerName, layerStyle, type WrapLayer } from "./layers.ts";
import { Mascot, type MascotLook } from "./mascot.tsx";

export interface MovingMascotProps extends MascotLook {
  /** Shows the activity's still frame. */
  isStill: boolean;
  /** A mascot that is neither still nor running keeps the frame at which its clock stopped. */
  isRunning: boolean;
}

export function MovingMascot({ traits, size, activity, isStill, isRunning }: MovingMascotProps) {
  const clock = useLogoAvatarClock(isRunning);
  const frame = useDerivedValue(() => logoAvatarFrame(activity, traits, clock.get(), isStill));
  // The key keeps one prop's layer from inheriting the animated style of another's.
  const layer: WrapLayer = (name, drawing) => (
    <MovingLayer key={name} name={name} frame={frame} size={size}>
      {drawing}
    </MovingLayer>
  );
  return <Mascot traits={traits} size={size} activity={activity} layer={layer} />;
}

/** The mascot's tracks count in milliseconds. */
function useLogoAvatarClock(isRunning: boolean): DerivedValue<number> {
  const { seconds } = useAvatarClock(isRunning);
  return useDerivedValue(() => seconds.get() * 1000);
}

interface MovingLayerProps {
  name: LayerName;
  frame: DerivedValue<LogoFrame>;
  size: number;
  children: ReactNode;
}

function MovingLayer({ name, frame, size, children }: MovingLayerProps) {
  const style = useAnimatedStyle(() => layerStyle(name, frame.get(), size));
  return <Animated.View style={[StyleSheet.absoluteFill, style]}>{children}</Animated.View>;
}
