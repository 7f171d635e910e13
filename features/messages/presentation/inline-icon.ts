import type { ViewStyle } from "react-native";

/** A box on the line of a text for an icon of 16, with a space after it. */
export const inlineIcon: ViewStyle = {
  width: 21,
  height: 16,
  alignItems: "flex-start",
  justifyContent: "center",
  transform: [{ translateY: 3 }],
};
