import { router, usePathname } from "expo-router";
import { type ReactNode, useEffect, useRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import { selectedSpaceId } from "#client/session/space.ts";
import { InboxBesideContext } from "../frame/side-insets.ts";
import { useOpenRouteParams } from "../frame/use-route-params.ts";
import { closesSplitPane, hasInboxPane, hidesInboxPane } from "./pane-layout.ts";
import { SidePane } from "./side-pane.tsx";
import { setInboxHidden, useSplitView } from "./split-view.ts";

interface SplitFrameProps {
  /** `onSelectSpace` has to hear of a picked space before the app switches to it. */
  inbox: (onSelectSpace: (spaceId: string) => void) => ReactNode;
  /** The stack of screens. */
  children: ReactNode;
}

/** On a wide window the inbox at the left of the open screen, on a narrow one that screen alone. */
export function SplitFrame({ inbox, children }: SplitFrameProps) {
  const path = usePathname();
  const spaceAtOpen = useSpaceAtOpen(path);
  const { split, inboxShown, inboxWidth, foldGap, foldActive, windowWidth } = useSplitView();
  const isShown = split && (path === "/" || inboxShown) && hasInboxPane(path);
  const [wasThere, setWasThere] = useState(isShown);
  const isThere = isShown || (wasThere && inboxShown && hidesInboxPane(path));
  if (isThere !== wasThere) setWasThere(isThere);

  // Going home always brings the inbox back.
  useEffect(() => {
    if (path === "/") setInboxHidden(false);
  }, [path]);

  function onSelectSpace(spaceId: string) {
    if (closesSplitPane(path, spaceAtOpen.current, spaceId)) router.dismissTo("/");
  }

  return (
    <View style={styles.row}>
      {isThere ? (
        <SidePane
          width={inboxWidth}
          windowWidth={windowWidth}
          isResizable={!foldActive}
          isHidden={!isShown}
        >
          {inbox(onSelectSpace)}
        </SidePane>
      ) : null}
      <View role="main" style={[styles.content, { marginStart: isShown ? foldGap : 0 }]}>
        <InboxBesideContext value={isShown}>{children}</InboxBesideContext>
      </View>
    </View>
  );
}

/** The space that the open screen belongs to: the one in its route, else the one selected then. */
function useSpaceAtOpen(path: string) {
  const params = useOpenRouteParams();
  const spaceAtOpen = useRef<string | null>(null);
  const route = JSON.stringify([path, params]);
  useEffect(() => {
    const { spaceId } = params;
    const named = typeof spaceId === "string" ? spaceId.trim() : "";
    spaceAtOpen.current = path === "/" ? null : named || selectedSpaceId();
    // oxlint-disable-next-line react-hooks/exhaustive-deps -- `route` stands for both
  }, [route]);
  return spaceAtOpen;
}

const styles = StyleSheet.create({
  row: { flex: 1, flexDirection: "row" },
  content: { flex: 1 },
});
