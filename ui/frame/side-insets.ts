import { createContext, useContext } from "react";
import { useSafeAreaInsets } from "react-native-safe-area-context";

export const READABLE_COLUMN_WIDTH = 720;

/** Whether the inbox stands at the left of this screen: it then keeps off the display's edge. */
export const InboxBesideContext = createContext(false);

/** For the scrolling content of a screen. */
export function useSideInsets(): { paddingLeft: number; paddingRight: number } {
  const isBeside = useContext(InboxBesideContext);
  const { left, right } = useSafeAreaInsets();
  return { paddingLeft: isBeside ? 0 : left, paddingRight: right };
}

/** The room at each side of a column that is no wider than people like to read. */
export const readableGutter = (width: number, minimum = 0): number =>
  Math.max(0, minimum, (width - READABLE_COLUMN_WIDTH) / 2);

export function readableGutters(
  width: number,
  insets: { left: number; right: number },
): { left: number; right: number } {
  const extra = readableGutter(width - insets.left - insets.right);
  return { left: insets.left + extra, right: insets.right + extra };
}
