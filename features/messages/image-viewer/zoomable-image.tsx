import { useEffect } from "react";
import { StyleSheet, View } from "react-native";
import {
  GestureDetector,
  useCompetingGestures,
  useExclusiveGestures,
  usePanGesture,
  usePinchGesture,
  useSimultaneousGestures,
  useTapGesture,
} from "react-native-gesture-handler";
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import { useWheelZoom } from "#platform/input/use-wheel-zoom.ts";
import { FillingPicture } from "#platform/media/filling-picture.tsx";
import type { PixelSize } from "#platform/media/image-size.ts";
import { clampOffset, clampScale, DOUBLE_TAP_SCALE, REST_SCALE } from "./zoom.ts";

/** A finger that moves further is dragging, and its release doesn't close the picture. */
const TAP_DISTANCE = 16;

interface ZoomableImageProps {
  uri: string;
  label: string;
  /** The picture's size at rest. */
  displayed: PixelSize;
  box: PixelSize;
  onClose: () => void;
  onError: () => void;
}

export function ZoomableImage(props: ZoomableImageProps) {
  const { uri, label, displayed, box, onClose, onError } = props;
  const { gesture, style, zoomBy } = useZoom(displayed, box, onClose);
  const stage = useWheelZoom(zoomBy);
  return (
    <View ref={stage} style={styles.fill}>
      <GestureDetector gesture={gesture}>
        <View collapsable={false} style={[styles.fill, styles.center]}>
          <Animated.View
            accessibilityIgnoresInvertColors
            style={[styles.picture, displayed, style]}
          >
            <FillingPicture isZoomed source={uri} label={label} onError={onError} />
          </Animated.View>
        </View>
      </GestureDetector>
    </View>
  );
}

function useZoom(displayed: PixelSize, box: PixelSize, onClose: () => void) {
  const scale = useSharedValue(1);
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  /** Where the last gesture ended. */
  const saved = useSharedValue({ scale: 1, x: 0, y: 0 });

  useEffect(() => {
    scale.set(1);
    x.set(0);
    y.set(0);
    saved.set({ scale: 1, x: 0, y: 0 });
  }, [box.width, box.height, scale, x, y, saved]);

  const moveTo = (toScale: number, toX: number, toY: number) => {
    "worklet";
    scale.set(toScale);
    x.set(clampOffset(toX, displayed.width, toScale, box.width));
    y.set(clampOffset(toY, displayed.height, toScale, box.height));
  };
  const centerAt = (toScale: number) => {
    "worklet";
    scale.set(withTiming(toScale));
    x.set(withTiming(0));
    y.set(withTiming(0));
    saved.set({ scale: toScale, x: 0, y: 0 });
  };
  const settle = () => {
    "worklet";
    if (scale.get() <= REST_SCALE) centerAt(1);
    else saved.set({ scale: scale.get(), x: x.get(), y: y.get() });
  };

  const pinch = usePinchGesture({
    onUpdate: (event) => {
      "worklet";
      moveTo(clampScale(saved.get().scale * event.scale), x.get(), y.get());
    },
    onDeactivate: settle,
  });
  const pan = usePanGesture({
    maxPointers: 2,
    averageTouches: true,
    onUpdate: ({ translationX, translationY }) => {
      "worklet";
      const from = saved.get();
      if (from.scale > 1) moveTo(scale.get(), from.x + translationX, from.y + translationY);
    },
    onDeactivate: () => {
      "worklet";
      if (saved.get().scale > 1) saved.set({ scale: saved.get().scale, x: x.get(), y: y.get() });
    },
  });
  const doubleTap = useTapGesture({
    numberOfTaps: 2,
    onActivate: () => {
      "worklet";
      centerAt(saved.get().scale > 1 ? 1 : DOUBLE_TAP_SCALE);
    },
  });
  const tap = useTapGesture({
    maxDistance: TAP_DISTANCE,
    onActivate: () => {
      "worklet";
      if (saved.get().scale <= 1) scheduleOnRN(onClose);
    },
  });

  return {
    gesture: useCompetingGestures(
      useExclusiveGestures(doubleTap, tap),
      useSimultaneousGestures(pinch, pan),
    ),
    style: useAnimatedStyle(() => ({
      transform: [{ translateX: x.get() }, { translateY: y.get() }, { scale: scale.get() }],
    })),
    /** What is in the middle of the stage stays there. */
    zoomBy(factor: number) {
      const toScale = clampScale(scale.get() * factor);
      const growth = toScale / scale.get();
      moveTo(toScale, x.get() * growth, y.get() * growth);
      saved.set({ scale: toScale, x: x.get(), y: y.get() });
    },
  };
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  center: { alignItems: "center", justifyContent: "center" },
  /** A browser would drag the picture out of the page in place of panning it. */
  picture: { pointerEvents: "none" },
});
