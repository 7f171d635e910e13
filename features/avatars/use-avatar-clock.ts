import { useEffect, useState } from "react";
import {
  cancelAnimation,
  Easing,
  makeMutable,
  ReduceMotion,
  type SharedValue,
  withTiming,
} from "react-native-reanimated";

const DAY_SECONDS = 86_400;

/** Counts the seconds in which it has run. */
export interface AvatarClock {
  /** For the display thread, where one long animation drives it. */
  seconds: SharedValue<number>;
  /** The same time for the JavaScript thread, which would have to wait for the other to read it. */
  now: () => number;
}

function createClock() {
  const seconds = makeMutable(0);
  let base = 0;
  let since: number | undefined;
  const now = () => base + (since === undefined ? 0 : (performance.now() - since) / 1000);
  return {
    seconds,
    now,
    start() {
      since = performance.now();
      seconds.set(base);
      seconds.set(
        withTiming(base + DAY_SECONDS, {
          duration: DAY_SECONDS * 1000,
          easing: Easing.linear,
          // Under reduced motion the library would jump to the end of the day.
          reduceMotion: ReduceMotion.Never,
        }),
      );
    },
    stop() {
      cancelAnimation(seconds);
      base = now();
      since = undefined;
    },
  };
}

/** A clock that stands costs nothing, and goes on from where it stopped. */
export function useAvatarClock(isRunning: boolean): AvatarClock {
  const [clock] = useState(createClock);
  useEffect(() => {
    if (!isRunning) return undefined;
    clock.start();
    return clock.stop;
  }, [clock, isRunning]);
  return clock;
}
