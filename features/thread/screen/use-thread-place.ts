import { useIsFocused, useRoute } from "expo-router";
import { useNavigationState } from "expo-router/react-navigation";
import { useLayoutEffect, useRef } from "react";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { textField } from "#platform/input/text-field.ts";
import { useHeaderHeightIfAny } from "#ui/controls/use-header-inset.ts";
import { useSideInsets } from "#ui/frame/side-insets.ts";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { useAppForeground } from "#ui/hooks/foreground.ts";
import { useInSpace } from "#ui/hooks/leaving.ts";
import { useSplitView } from "#ui/split/split-view.ts";
import { useThemedStyles } from "#ui/theme/appearance.ts";
import { chatRouteParams } from "../header/chat-route-params.ts";
import { threadHeaderClearance, threadHeaderFloats } from "../header/header-clearance.ts";
import { createThreadHeaderStyles } from "../header/header-styles.ts";
import type { Cell } from "../history/types.ts";
import { useKeyboardLayout } from "./keyboard-layout.ts";

/** What the screen is showing at this moment, for work that was begun for another chat. */
function useCell<Value>(value: Value): Cell<Value> {
  const cell = useRef(value);
  useLayoutEffect(() => {
    cell.current = value;
  });
  return cell;
}

/** Not while another chat covers it: a browser has six connections to a server, each stream takes one. */
function useIsTopmostChat(): boolean {
  const { key } = useRoute();
  return useNavigationState(
    ({ routes }) => routes.findLast(({ name }) => /^(group-)?thread$/.test(name))?.key === key,
  );
}

/** Which chat the screen is about, and how much room it has. */
export function useThreadPlace() {
  const isInSpace = useInSpace();
  const keyboard = useKeyboardLayout();
  const styles = useThemedStyles(createThreadHeaderStyles);
  // Calls go to the selected space, so the chat waits until that is its own again.
  const focused = useIsFocused() && isInSpace;
  const foreground = useAppForeground();
  const { split } = useSplitView();
  const headerHeight = useHeaderHeightIfAny();
  const insets = useSafeAreaInsets();
  const { botId, groupId, readOnly, ...route } = chatRouteParams(useRouteParams());
  return {
    ...route,
    botId,
    groupId,
    inGroup: groupId !== undefined,
    readOnly: readOnly === "1",
    activeBotId: useCell(botId),
    activeGroupId: useCell(groupId),
    keyboard,
    styles,
    focused,
    /** Its events are read, also under the settings. */
    isFollowed: useIsTopmostChat() && isInSpace,
    /** Whoever comes for a message begins there. */
    writesAtOnce: split && textField.hasKeyboard() && !route.messageId,
    foreground,
    headerHeight,
    insets,
    sides: useSideInsets(),
    clearance: threadHeaderClearance(threadHeaderFloats() ? headerHeight : 0),
  };
}

export type ThreadPlace = ReturnType<typeof useThreadPlace>;
