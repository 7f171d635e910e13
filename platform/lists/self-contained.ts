import type { ViewStyle } from "react-native";

/** Goes onto a row out of which nothing sticks. Only a browser gains by knowing that. */
export const selfContained: ViewStyle = {};
