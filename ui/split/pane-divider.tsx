/*
 * Draws the handle at the edge of the chat list and turns drags into pane widths. It keeps no
 * width of its own to show: the parent passes the current one in and hears of new ones through the
 * callbacks, after inboxPaneWidth has adjusted them to the window.
 */
import { useRef } from "react";
import { StyleSheet, View } from "react-native";
import { GestureDetector, usePanGesture } from "react-native-gesture-handler";
import { useI18n } from "#i18n/t.ts";
import { deviceLocale } from "#platform/device/locale.ts";
import { separator } from "#platform/input/separator.ts";
import { useMobileTokens } from "../theme/appearance.ts";
import { inboxPaneWidth } from "./pane-layout.ts";

/**
 * Centred on the edge: at a width of 320 it reaches from 308 to 332.
 */
const DIVIDER_GRAB_WIDTH = 24;

export interface PaneDividerProps {
  /** Of the pane at whose edge it stands. */
  width: number;
  windowWidth: number;
  onDrag: (width: number) => void;
  /** Not called for a drag that was interrupted. */
  onDrop: (width: number) => void;
  /** Always the last one. */
  onSettle: () => void;
}

export function PaneDivider({ width, windowWidth, onDrag, onDrop, onSettle }: PaneDividerProps) {
  const { mutedForeground } = useMobileTokens();
  const { t } = useI18n();
  // The gesture reports its distance from the start, while width may already follow the drag. From
  // 300, moves of 10 and then 20 in all give 310 and 320; added to the current width they would
  // give 330.
  const widthAtStart = useRef(width);

  function widthAfter(translationX: number) {
    // Right to left, the pane grows as the finger moves left, so the sign turns.
    const growth = deviceLocale.isRightToLeft() ? -translationX : translationX;
    return inboxPaneWidth(windowWidth, widthAtStart.current + growth);
  }

  const drag = usePanGesture({
    activeOffsetX: [-4, 4],
    activeCursor: "col-resize",
    runOnJS: true,
    onActivate: () => (widthAtStart.current = width),
    onUpdate: ({ translationX }) => onDrag(widthAfter(translationX)),
    // An interrupted drag skips onDrop but still settles, so the parent can end the drag either
    // way.
    onDeactivate({ translationX, canceled }) {
      if (!canceled) onDrop(widthAfter(translationX));
      onSettle();
    },
  });

  // A change made through the separator goes straight to onDrop, without onDrag or onSettle. Its
  // limits come from asking inboxPaneWidth for nothing and for the whole window.
  return (
    <GestureDetector gesture={drag}>
      <View
        {...separator({
          label: t("Width of the chat list"),
          value: width,
          min: inboxPaneWidth(windowWidth, 0),
          max: inboxPaneWidth(windowWidth, windowWidth),
          onChange: onDrop,
        })}
        collapsable={false}
        style={[styles.divider, { start: width - DIVIDER_GRAB_WIDTH / 2 }]}
      >
        <View style={[styles.grip, { backgroundColor: mutedForeground }]} />
      </View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({
  // Above the content, which comes after it.
  divider: {
    position: "absolute",
    zIndex: 1,
    top: 0,
    bottom: 0,
    width: DIVIDER_GRAB_WIDTH,
    alignItems: "center",
    justifyContent: "center",
  },
  grip: { width: 5, height: 40, borderRadius: 3, opacity: 0.6 },
});
