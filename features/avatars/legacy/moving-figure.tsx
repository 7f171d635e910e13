/*
 * Plays the motion of a legacy avatar. useLife turns the props into shared values, Body works out
 * one frame from them and styles two views with it, and ThinkingDots reads the same values for the
 * dots. React renders again when props change, while the frames in between are computed from the
 * shared values without a render. A tap changes those values too, through usePoke.
 */
import { Pressable, StyleSheet } from "react-native";
import Animated, { useAnimatedStyle, useDerivedValue } from "react-native-reanimated";
import { Drawing } from "#platform/media/drawing.tsx";
import { AVATAR_MOTION_UNITS, eyeState, liveFrame } from "#shared/avatars/life/frame.ts";
import type { AvatarClockMode, AvatarLifeState } from "#shared/avatars/life/life-state.ts";
import type { AvatarMotionMode } from "#shared/avatars/motion-mode.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { type LegacyFigure, viewBoxOf } from "./legacy-figure.ts";
import { ThinkingDots } from "./thinking-dots.tsx";
import { type AvatarLife, useLife, usePoke } from "./use-life.ts";

export interface MovingFigureProps {
  figure: LegacyFigure;
  size: number;
  state: AvatarLifeState;
  clock: AvatarClockMode;
  motion: AvatarMotionMode;
  pokeable: boolean | undefined;
}

export function MovingFigure({ figure, size, state, clock, motion, pokeable }: MovingFigureProps) {
  const life = useLife(state, clock, size, motion);
  const { mutedForeground } = useMobileTokens();
  // With any clock but a running one a tap does nothing and uses up no turn, so the next poke is
  // still the one that was due.
  const poke = usePoke(life, clock === "running");
  // Dots are too small for the edge that keeps a white body apart from a white page.
  const dotColor = figure.body.stroke ? mutedForeground : figure.body.fill;
  const layers = (
    <>
      <Body figure={figure} size={size} life={life} />
      {clock === "still" ? null : <ThinkingDots color={dotColor} size={size} life={life} />}
    </>
  );
  if (!pokeable) return layers;
  // It takes taps but stays out of the way of screen readers and of the keyboard's focus.
  return (
    <Pressable accessible={false} tabIndex={-1} onPress={poke} style={StyleSheet.absoluteFill}>
      {layers}
    </Pressable>
  );
}

/**
 * Body and eyes are two still drawings in views that move. A phone would paint a drawing anew for
 * every frame if one of its own attributes moved.
 */
function Body({ figure, size, life }: { figure: LegacyFigure; size: number; life: AvatarLife }) {
  const { seconds, isLive, awake, morph, schedule, poke, pokeProgress } = life;
  // Body and eyes both read this one value, so a frame is computed once and the two parts show the
  // same moment.
  const live = useDerivedValue(() =>
    liveFrame({
      seconds: seconds.get(),
      isLive: isLive.get(),
      awake: awake.get(),
      morph: morph.get(),
      schedule: schedule.get(),
      poke: poke.get(),
      pokeProgress: pokeProgress.get(),
    }),
  );
  const bodyStyle = useAnimatedStyle(() => {
    const { frame, grow } = live.get();
    // Shifts are shares of the avatar's size: 0.1 at 54 points is 5.4 points. The last transform
    // works first, so the body is stretched along its own axes, then turned, then moved. In
    // another order the stretch would distort the shift or slant the turned body.
    return {
      opacity: 1 - grow,
      transform: [
        { translateX: frame.translateX * size },
        { translateY: frame.translateY * size },
        { rotate: `${frame.rotate}deg` },
        { scaleX: frame.scaleX },
        { scaleY: frame.scaleY },
      ],
    };
  });

  // Turns a glance from motion units into points, and shortens it for bodies in which a full
  // glance would not fit.
  const reach = (size / AVATAR_MOTION_UNITS) * figure.eyeReach;
  // A view is scaled about its middle, and the eyes lie so many points below that.
  const below = ((figure.eyeLine - figure.corner) / figure.side - 0.5) * size;
  // Closing the lids scales the whole view about its middle, which would pull the eyes towards
  // that middle. The second shift makes up for it: with the eyes 4 points below and a lid of 0.25,
  // scaling leaves them 1 point below, and 4 * 0.75 adds the other 3. An open lid of 1 needs no
  // such shift.
  const eyesStyle = useAnimatedStyle(() => {
    const { x, y, lid, hidden } = eyeState(live.get());
    return {
      opacity: hidden ? 0 : 1,
      transform: [
        { translateX: x * reach },
        { translateY: y * reach + below * (1 - lid) },
        { scaleY: lid },
      ],
    };
  });

  const viewBox = viewBoxOf(figure);
  // The eyes lie inside the body's view, so they move, turn and fade with it, and their own style
  // holds just the glance and the lids.
  return (
    <Animated.View style={[StyleSheet.absoluteFill, bodyStyle]}>
      <Drawing size={size} viewBox={viewBox} paths={[figure.body]} />
      <Animated.View style={[StyleSheet.absoluteFill, eyesStyle]}>
        <Drawing size={size} viewBox={viewBox} paths={[figure.eyes]} />
      </Animated.View>
    </Animated.View>
  );
}
