import type { ScrollViewProps } from "react-native";

/** For a scroller inside a list while all that it holds is in view: it leaves every drag to the list. */
export const nothingToScroll: Pick<ScrollViewProps, "scrollEnabled"> = { scrollEnabled: false };
