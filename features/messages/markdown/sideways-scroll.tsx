import { type ReactNode, useState } from "react";
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from "react-native";
import { nothingToScroll } from "#platform/lists/nothing-to-scroll.ts";
import { useGrowsLater } from "#platform/lists/use-grows-later.ts";
import { fullWidth } from "./styles.ts";

export interface SidewaysScrollViewProps {
  /** How the content reads, whatever the interface around it does. It begins on that side. */
  direction: "ltr" | "rtl";
  /** Measured when not given. */
  contentWidth?: number;
  onViewportWidth?: (width: number) => void;
  onScroll?: (event: NativeSyntheticEvent<NativeScrollEvent>) => void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** As wide as there is room; what is wider inside scrolls, and shows that it does. */
export function SidewaysScrollView({
  direction,
  contentWidth,
  onViewportWidth,
  onScroll,
  style,
  children,
}: SidewaysScrollViewProps) {
  const [viewportWidth, setViewportWidth] = useState(0);
  const [measuredWidth, setMeasuredWidth] = useState(0);
  const width = contentWidth ?? measuredWidth;
  const scrolls = viewportWidth > 0 && width > viewportWidth;
  const unmeasured = useGrowsLater(viewportWidth === 0 || width === 0);
  const attribute: object = { dir: direction }; // for browsers
  return (
    <View ref={unmeasured} {...attribute} style={[styles.viewport, { direction }, style]}>
      <ScrollView
        horizontal
        nestedScrollEnabled
        directionalLockEnabled
        {...(scrolls ? keyboardStop : nothingToScroll)}
        showsHorizontalScrollIndicator={scrolls}
        scrollEventThrottle={16}
        onScroll={onScroll}
        onContentSizeChange={(measured) => setMeasuredWidth(Math.round(measured))}
        onLayout={({ nativeEvent }) => {
          const measured = Math.round(nativeEvent.layout.width);
          setViewportWidth(measured);
          onViewportWidth?.(measured);
        }}
        style={styles.scroller}
        contentContainerStyle={contentWidth === undefined && styles.growing}
      >
        <View
          style={
            contentWidth === undefined ? styles.growing : { flexShrink: 0, width: contentWidth }
          }
        >
          {children}
        </View>
      </ScrollView>
    </View>
  );
}

/** Arrow keys scroll what has the focus. */
const keyboardStop: object = { tabIndex: 0 };

const styles = StyleSheet.create({
  viewport: { ...fullWidth, flexDirection: "row" },
  scroller: {
    // No fixed width: a bubble is as wide as what it holds, and has to grow with code that does.
    flexGrow: 1,
    flexShrink: 1,
    // In a browser it would be a layer of its own, which slows down the list around many of them.
    transform: [],
    outlineOffset: -2, // the frame around it clips
  },
  growing: { flexGrow: 1 },
});
