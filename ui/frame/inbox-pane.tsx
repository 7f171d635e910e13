import { type ReactNode, useEffect, useRef } from "react";
import { StyleSheet, View } from "react-native";
import { GestureDetector, usePanGesture } from "react-native-gesture-handler";
import Animated, { useAnimatedStyle, useSharedValue } from "react-native-reanimated";
import { useI18n } from "#i18n/t.ts";
import { deviceLocale } from "#platform/locale.ts";
import { useMobileTokens } from "../theme/appearance.ts";
import { inboxPaneWidth } from "./pane-layout.ts";
import { chooseInboxWidth } from "./split-view.ts";

export const DIVIDER_GRAB_WIDTH = 24;

interface InboxPaneProps {
  width: number;
  windowWidth: number;
  isResizable: boolean;
  children: ReactNode;
}

/** While its edge is dragged only the shared width changes, so that nothing is drawn anew. */
export function InboxPane({ width, windowWidth, isResizable, children }: InboxPaneProps) {
  const { t } = useI18n();
  const { border, mutedForeground } = useMobileTokens();
  const paneWidth = useSharedValue(width);
  const widthAtStart = useRef(width);
  const towardsEnd = deviceLocale.isRightToLeft() ? -1 : 1;

  useEffect(() => paneWidth.set(width), [paneWidth, width]);

  const drag = usePanGesture({
    enabled: isResizable,
    activeOffsetX: [-4, 4],
    activeCursor: "col-resize",
    runOnJS: true,
    onActivate: () => (widthAtStart.current = paneWidth.get()),
    onUpdate({ translationX }) {
      const growth = towardsEnd * translationX;
      paneWidth.set(inboxPaneWidth(windowWidth, widthAtStart.current + growth));
    },
    onDeactivate: ({ canceled }) => {
      if (!canceled) chooseInboxWidth(paneWidth.get());
    },
  });

  const paneStyle = useAnimatedStyle(() => ({ width: paneWidth.get() }));
  // Moved and not placed: a browser ignores "start" while it changes.
  const dividerStyle = useAnimatedStyle(() => ({
    transform: [{ translateX: towardsEnd * (paneWidth.get() - DIVIDER_GRAB_WIDTH / 2) }],
  }));

  return (
    <>
      <Animated.View
        role="navigation"
        aria-label={t("Chats")}
        style={[styles.pane, { borderColor: border }, paneStyle]}
      >
        {children}
      </Animated.View>
      {isResizable ? (
        <GestureDetector gesture={drag}>
          <Animated.View
            aria-hidden
            importantForAccessibility="no-hide-descendants"
            style={[styles.divider, dividerStyle]}
          >
            <View style={[styles.grip, { backgroundColor: mutedForeground }]} />
          </Animated.View>
        </GestureDetector>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  pane: { borderEndWidth: StyleSheet.hairlineWidth },
  // Above the content, which comes after it.
  divider: {
    position: "absolute",
    zIndex: 1,
    start: 0,
    top: 0,
    bottom: 0,
    width: DIVIDER_GRAB_WIDTH,
    alignItems: "center",
    justifyContent: "center",
  },
  grip: { width: 5, height: 40, borderRadius: 3, opacity: 0.6 },
});
