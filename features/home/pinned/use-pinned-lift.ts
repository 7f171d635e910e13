import { useCallback, useLayoutEffect, useRef, useState } from "react";
import { usePanGesture } from "react-native-gesture-handler";
import { useAnimatedStyle, useSharedValue, withTiming } from "react-native-reanimated";
import { useLatest } from "#ui/hooks/use-latest.ts";
import { PINNED_LIFT_DELAY_MS } from "./pinned-drop.ts";

const lifting = { duration: 120 };
const LIFTED_GROWTH = 0.08;
/** A press that comes later than this after a drop is one of its own, such as Enter. */
const CLICK_AFTER_DROP_MS = 250;

export interface PinnedLiftHandlers {
  onLift: () => void;
  onDragTo: (translationX: number, translationY: number) => void;
  /** Not called for a drag that was interrupted. */
  onDrop: (translationX: number, translationY: number) => void;
  /** Always the last one. */
  onSettle: () => void;
}

/** Lets a tile be lifted out of the grid by holding it, and follow the finger. */
export function usePinnedLift(enabled: boolean, handlers: PinnedLiftHandlers) {
  const [isLifted, setLifted] = useState(false);
  const wasLifted = useRef(false);
  const dropTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  const lift = useSharedValue(0);

  // The list may be drawn anew during a drag, which goes on with the new handlers.
  const latest = useLatest(handlers);

  // A load can unpin the tile in the middle of its drag. No end of the gesture is reported then,
  // and the list would stay locked.
  const isHeld = useRef(false);
  useLayoutEffect(
    () => () => {
      if (isHeld.current) latest().onSettle();
    },
    [latest],
  );

  const pan = usePanGesture({
    enabled,
    activateAfterLongPress: PINNED_LIFT_DELAY_MS,
    runOnJS: true,
    // In a browser this lets a finger scroll the list from a tile. On the detector it would be reset
    // by each new configuration, and the worklets plugin can't compile a spread here.
    // @ts-expect-error -- the library takes it here too, though its types don't say so
    touchAction: "pan-y",
    onBegin: () => (wasLifted.current = false),
    onActivate() {
      clearTimeout(dropTimer.current);
      wasLifted.current = true;
      isHeld.current = true;
      setLifted(true);
      lift.set(withTiming(1, lifting));
      latest().onLift();
    },
    onUpdate({ translationX, translationY }) {
      x.set(translationX);
      y.set(translationY);
      latest().onDragTo(translationX, translationY);
    },
    onDeactivate({ translationX, translationY, canceled }) {
      isHeld.current = false;
      if (!canceled) latest().onDrop(translationX, translationY);
      dropTimer.current = setTimeout(() => (wasLifted.current = false), CLICK_AFTER_DROP_MS);
      setLifted(false);
      x.set(0);
      y.set(0);
      lift.set(withTiming(0, lifting));
      latest().onSettle();
    },
  });

  const style = useAnimatedStyle(() => ({
    transform: [
      { translateX: x.get() },
      { translateY: y.get() },
      { scale: 1 + LIFTED_GROWTH * lift.get() },
    ],
  }));

  /** A browser reports the end of a drag as a press. */
  const endsDrag = useCallback(() => wasLifted.current, []);

  return { pan, style, isLifted, endsDrag };
}
