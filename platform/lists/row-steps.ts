import type { ViewStyle } from "react-native";

/** For a long list: a few rows at a time and often, so that no frame waits for a screen of them. */
export const rowSteps = { windowSize: 11, maxToRenderPerBatch: 4, updateCellsBatchingPeriod: 16 };

/** Goes onto a row out of which nothing sticks. Only a browser gains by knowing that. */
export const selfContained: ViewStyle = {};
