import type { ReactNode } from "react";
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import type { MessageActionProps } from "../types.ts";

export interface MessageSurfaceProps {
  actionProps: MessageActionProps;
  /** The row takes the touches, since it waits for double taps. */
  isPassive?: boolean | undefined;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** A part of a message that opens its menu, and that a screen reader stops at. */
export function MessageSurface({ actionProps, isPassive, style, children }: MessageSurfaceProps) {
  const { onLongPress, ...accessibility } = actionProps;
  if (isPassive) {
    return (
      <View accessible {...accessibility} style={style}>
        {children}
      </View>
    );
  }
  return (
    <Pressable
      {...accessibility}
      onLongPress={onLongPress}
      tabIndex={-1}
      style={[styles.text, style]}
    >
      {children}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  /** It is there to be read, so the pointer stays what it is over text. */
  text: { cursor: "auto" },
});
