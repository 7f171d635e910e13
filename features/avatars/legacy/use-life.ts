import { useEffect, useRef } from "react";
import {
  Easing,
  type SharedValue,
  useSharedValue,
  withSpring,
  withTiming,
} from "react-native-reanimated";
import type { AvatarMoment } from "#shared/avatars/life/frame.ts";
import type { AvatarClockMode, AvatarLifeState } from "#shared/avatars/life/life-state.ts";
import { AVATAR_POKE_SECONDS, AVATAR_POKES } from "#shared/avatars/life/pokes.ts";
import {
  avatarClipPool,
  avatarSchedule,
  avatarSchedulePose,
} from "#shared/avatars/life/schedule.ts";
import type { AvatarMotionMode } from "#shared/avatars/motion-mode.ts";
import { type AvatarClock, useAvatarClock } from "../use-avatar-clock.ts";

const AWAKE_MS = 600;
const MORPH_SPRING = { duration: 520, dampingRatio: 0.8 };
/** So long before a schedule ends, the next one is planned. */
const PLAN_AHEAD_SECONDS = 5;

/** The JavaScript thread writes these values, and the display thread reads them for every frame. */
export type AvatarLife = { [Field in keyof AvatarMoment]: SharedValue<AvatarMoment[Field]> };

export function useLife(
  state: AvatarLifeState,
  mode: AvatarClockMode,
  size: number,
  motion: AvatarMotionMode,
): AvatarLife {
  const isLive = mode !== "still";
  const isAwake = mode === "running";
  const isDots = isAwake && state === "thinking";
  const clock = useAvatarClock(isLive);
  const schedule = useSchedule(clock, isLive, avatarClipPool(state, size, motion));
  const live = useSharedValue(isLive);
  const awake = useSharedValue(0);
  const morph = useSharedValue(isDots ? 1 : 0);
  const poke = useSharedValue<AvatarMoment["poke"]>(null);
  const pokeProgress = useSharedValue(1);

  useEffect(() => live.set(isLive), [live, isLive]);
  useEffect(() => {
    const easing = Easing.inOut(Easing.cubic);
    awake.set(withTiming(isAwake ? 1 : 0, { duration: AWAKE_MS, easing }));
  }, [awake, isAwake]);
  useEffect(() => {
    morph.set(withSpring(isDots ? 1 : 0, MORPH_SPRING));
  }, [morph, isDots]);

  return { seconds: clock.seconds, isLive: live, awake, morph, schedule, poke, pokeProgress };
}

/** Every schedule begins with the pose that the one before it has just then, so nothing jumps. */
function useSchedule(clock: AvatarClock, isLive: boolean, pool: readonly string[]) {
  const schedule = useSharedValue<AvatarMoment["schedule"]>([]);
  // Reading the shared value here would wait for the display thread.
  const planned = useRef<AvatarMoment["schedule"]>([]);
  useEffect(() => {
    if (!isLive) return undefined;
    let timer: ReturnType<typeof setTimeout>;
    function plan() {
      const now = clock.now();
      const from = avatarSchedulePose(planned.current, now);
      planned.current = avatarSchedule(pool, now, from, Math.random);
      schedule.set(planned.current);
      const last = planned.current.at(-1);
      const remaining = last ? last.start + last.duration - now : 0;
      timer = setTimeout(plan, Math.max(remaining - PLAN_AHEAD_SECONDS, 1) * 1000);
    }
    plan();
    return () => clearTimeout(timer);
  }, [clock, isLive, pool, schedule]);
  return schedule;
}

/** What a tap does: a spin, a bounce and a nod, in turn. */
export function usePoke({ poke, pokeProgress }: AvatarLife, enabled: boolean): () => void {
  const count = useRef(0);
  return () => {
    if (!enabled) return;
    const next = AVATAR_POKES[count.current % AVATAR_POKES.length]!;
    count.current += 1;
    poke.set(next);
    pokeProgress.set(0);
    const duration = AVATAR_POKE_SECONDS[next] * 1000;
    pokeProgress.set(withTiming(1, { duration, easing: Easing.linear }));
  };
}
