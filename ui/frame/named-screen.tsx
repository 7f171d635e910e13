import { useIsFocused } from "expo-router";
import { HeaderHeightContext } from "expo-router/react-navigation";
import { type ReactNode, useEffect } from "react";
import { View } from "react-native";
import { useEscape } from "#platform/input/use-back-action.ts";
import { useOpenScreen } from "#platform/input/use-open-screen.ts";
import { useScreenChange } from "#platform/look/use-screen-change.ts";
import { useHeaderHeightIfAny } from "../controls/use-header-inset.ts";
import { ScreenOpenContext } from "../hooks/leaving.ts";
import { dismissOverlays } from "../overlays/dismiss-overlays.ts";
import { ScreenErrorBoundary } from "../overlays/error-boundary.tsx";
import { useCallRoom } from "./call-room.ts";
import { leaveScreen } from "./leave-screen.ts";

interface NamedScreenProps {
  /** One that only frames others has none. */
  title: string | undefined;
  /** It lies on top of another like a sheet. */
  isSheet?: boolean;
  children: ReactNode;
}

/** Around each screen. It leaves room for the card of a call below a header of the navigation. */
export function NamedScreen({ title, isSheet = false, children }: NamedScreenProps) {
  const isOpen = useIsFocused();
  useOpenScreen(title, isOpen);
  const screen = useScreenChange(isOpen);
  useEscape(isSheet && isOpen ? leaveScreen : undefined);
  useEffect(() => (isOpen ? dismissOverlays : undefined), [isOpen]);
  const headerHeight = useHeaderHeightIfAny();
  const callRoom = useCallRoom(headerHeight);
  const room = headerHeight > 0 ? callRoom : 0; // the other screens have headers of their own
  return (
    <ScreenOpenContext value={isOpen}>
      {/* Who makes room for the keyboard asks how far from the top the screen begins. */}
      <HeaderHeightContext value={headerHeight + room}>
        <View ref={screen} style={{ flex: 1, paddingTop: room }}>
          <ScreenErrorBoundary>{children}</ScreenErrorBoundary>
        </View>
      </HeaderHeightContext>
    </ScreenOpenContext>
  );
}
