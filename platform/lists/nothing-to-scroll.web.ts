export type * from "./nothing-to-scroll.ts";

// A browser hands the drag on by itself. On a scroller that is switched off, the list wouldn't move.
export const nothingToScroll = {};
