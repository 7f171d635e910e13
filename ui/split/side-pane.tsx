import { type ReactNode, useState } from "react";
import { StyleSheet, View } from "react-native";
import { atRest } from "#platform/runtime/at-rest.ts";
import { later, Nothing } from "../frame/later.tsx";
import { ScreenErrorBoundary } from "../overlays/error-boundary.tsx";
import { useMobileTokens } from "../theme/appearance.ts";
import { chooseInboxWidth } from "./split-view.ts";

/** Brings the library for gestures, for which the inbox doesn't wait. */
const PaneDivider = later(async () => {
  await atRest(1000);
  return (await import("./pane-divider.tsx")).PaneDivider;
}, Nothing);

interface SidePaneProps {
  width: number;
  windowWidth: number;
  isResizable: boolean;
  /** It then keeps its scroll place. */
  isHidden: boolean;
  children: ReactNode;
}

export function SidePane(props: SidePaneProps) {
  const { width, windowWidth, isResizable, isHidden, children } = props;
  const { border } = useMobileTokens();
  // While the edge is dragged, this alone is drawn anew: the inbox stays the same element.
  const [draggedWidth, setDraggedWidth] = useState<number>();
  const paneWidth = draggedWidth ?? width;
  return (
    <>
      <View
        style={[styles.pane, { width: paneWidth, borderColor: border }, isHidden && styles.hidden]}
      >
        <ScreenErrorBoundary>{children}</ScreenErrorBoundary>
      </View>
      {isResizable && !isHidden ? (
        <PaneDivider
          width={paneWidth}
          windowWidth={windowWidth}
          onDrag={setDraggedWidth}
          onDrop={chooseInboxWidth}
          onSettle={() => setDraggedWidth(undefined)}
        />
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  pane: { borderEndWidth: StyleSheet.hairlineWidth },
  hidden: { display: "none" },
});
