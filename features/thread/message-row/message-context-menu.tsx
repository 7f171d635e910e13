import { type ReactNode, useId, useMemo, useState } from "react";
import { type GestureResponderEvent, Pressable, StyleSheet } from "react-native";
import type { MessageActionProps } from "#features/messages/types.ts";
import { messageStop } from "#platform/input/message-stop.ts";
import { textPressLook } from "#platform/look/page-look.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { createDoubleTapDetector, type DoubleTapPoint } from "./double-tap.ts";

export interface MessageContextMenuProps extends Pick<MessageActionProps, "ref"> {
  /** Takes all the width that a message may have. */
  fullWidth: boolean;
  isTabStop: boolean;
  /** Where there is room beside the message for the button that a mouse finds. */
  moreAt?: "start" | "end" | undefined;
  onLongPress: NonNullable<MessageActionProps["onLongPress"]>;
  onDoubleTap?: (() => void) | undefined;
  children: ReactNode;
}

/** The surface around a message. What a screen reader of a phone stops at is the bubble inside. */
export function MessageContextMenu(props: MessageContextMenuProps) {
  const { ref, fullWidth, isTabStop, onLongPress, onDoubleTap, children } = props;
  const id = useId();
  const [isHovered, setHovered] = useState(false);
  const taps = useMemo(() => onDoubleTap && tapEvents(onDoubleTap), [onDoubleTap]);
  return (
    <Pressable
      ref={ref}
      accessible={false}
      {...messageStop({ id, isTabStop, openMenu: onLongPress, onHover: setHovered })}
      onLongPress={onLongPress}
      {...taps}
      style={[styles.surface, fullWidth && { width: "100%" }]}
    >
      {children}
      {isHovered && props.moreAt ? <MoreButton at={props.moreAt} onPress={onLongPress} /> : null}
    </Pressable>
  );
}

interface MoreButtonProps {
  at: "start" | "end";
  onPress: MessageContextMenuProps["onLongPress"];
}

/** For the mouse alone: keyboard and screen reader open the menu at the message itself. */
function MoreButton({ at, onPress }: MoreButtonProps) {
  const { mutedForeground } = useMobileTokens();
  return (
    <Pressable
      aria-hidden
      tabIndex={-1}
      onPress={onPress}
      {...textPressLook}
      style={[styles.more, at === "end" ? { start: "100%" } : { end: "100%" }]}
    >
      <NativeSymbol android="ellipsis-horizontal" size={18} color={mutedForeground} />
    </Pressable>
  );
}

/** A mouse touches nothing: its double click goes on selecting a word. */
function tapEvents(onDoubleTap: () => void) {
  const detector = createDoubleTapDetector();
  return {
    onTouchStart: (event: GestureResponderEvent) => detector.start(pointOf(event)),
    onTouchMove: (event: GestureResponderEvent) => void detector.move(pointOf(event)),
    onTouchCancel: () => detector.cancel(),
    onPress(event: GestureResponderEvent) {
      // A browser also calls the Enter key a press, and hands over the event of that key.
      if ("nativeEvent" in event && detector.end(pointOf(event))) onDoubleTap();
    },
  };
}

function pointOf({ nativeEvent, timeStamp }: GestureResponderEvent): DoubleTapPoint {
  // In a browser the release is a click, which has its place on the page but lists no touches.
  const touch = nativeEvent.touches?.[0] ?? nativeEvent.changedTouches?.[0] ?? nativeEvent;
  return { x: touch.pageX, y: touch.pageY, time: timeStamp };
}

const styles = StyleSheet.create({
  surface: { flexShrink: 1, maxWidth: "100%", borderRadius: 20, outlineOffset: -2, cursor: "auto" },
  /** As high as a message of one line, in the tenth of the row that messages leave free. */
  more: {
    position: "absolute",
    top: 0,
    width: 34,
    height: 46,
    alignItems: "center",
    justifyContent: "center",
  },
});
