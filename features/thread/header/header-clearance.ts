/** How much of a floating header the list may reach under: the air below its capsule. */
export const THREAD_HEADER_PILL_BOTTOM_INSET = 10;

/** On this platform the header is opaque, and the list begins below it. */
export const threadHeaderFloats = (): boolean => false;

export interface HeaderClearance {
  /** The room that the list leaves at its top edge. */
  padding: number;
  /** How far from the top a message stands that the reader jumped to. */
  anchor: number;
  minHeight: number;
}

/** Takes the height of a header that floats over the list, 0 for any other. */
export function threadHeaderClearance(floatingHeight: number): HeaderClearance {
  if (floatingHeight <= 0) return { padding: 8, anchor: 24, minHeight: 0 };
  const padding = floatingHeight - THREAD_HEADER_PILL_BOTTOM_INSET + 14;
  return { padding, anchor: padding + 20, minHeight: padding };
}

export const threadScrollEdgeEffects = {
  top: "hidden",
  bottom: "hidden",
  left: "hidden",
  right: "hidden",
} as const;

export const threadEdgeOptions = () => ({
  headerTransparent: threadHeaderFloats(),
  scrollEdgeEffects: threadScrollEdgeEffects,
});
