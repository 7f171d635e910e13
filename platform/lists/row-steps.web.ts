import type { ViewStyle } from "react-native";

/** A browser lays out and paints all rendered rows whenever one is added, so it gets fewer. */
export const rowSteps = { windowSize: 4, maxToRenderPerBatch: 2, updateCellsBatchingPeriod: 16 };

const containment: object = { contain: "content" };
export const selfContained: ViewStyle = containment;
