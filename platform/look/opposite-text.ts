import type { TextStyle } from "react-native";

/**
 * For a text that reads against the direction of the interface. Android takes "right" for the far
 * side of the layout, whichever that is.
 */
export const oppositeText: TextStyle = { width: "100%", textAlign: "right" };
