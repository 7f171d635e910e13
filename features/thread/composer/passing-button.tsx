/*
 * Puts a CircleButton on a round backing of 44 points, filled by the caller's styles. The props
 * from `useGoneWithFocus` are spread after the button's own and so win over them, while
 * `onGoneWithFocus` goes to that hook and not to the button.
 */
import { StyleSheet, View } from "react-native";
import { CircleButton, type CircleButtonProps } from "./circle-button.tsx";
import type { ThreadComposerProps } from "./types.ts";
import { useGoneWithFocus } from "./use-gone-with-focus.ts";

export interface PassingButtonProps extends Pick<
  CircleButtonProps,
  "label" | "icon" | "disabled" | "isResting" | "onPress"
> {
  onGoneWithFocus: () => void;
  styles: ThreadComposerProps["styles"];
}

/** Stands beside the field for as long as there is something to end. */
export const PassingButton = ({ onGoneWithFocus, styles, ...button }: PassingButtonProps) => (
  <View style={[layout.circle, styles.composerFill]}>
    <CircleButton {...button} {...useGoneWithFocus(onGoneWithFocus)} style={styles.circleButton} />
  </View>
);

const layout = StyleSheet.create({ circle: { width: 44, height: 44, borderRadius: 22 } });
