import { lowWindow, wideWindow } from "./overlay-look.ts";

export type * from "./header-edge.ts";

/** The browser's header puts them right at the edge. */
export const headerEdge: number = 16;

/** So much lower stand the buttons above the inbox, which leave room for a status bar. */
const inboxDrop = 18;

/** A long title is shortened before it runs into them. */
const buttons = { minWidth: "min-content" };

export function headerInLine(columnWidth: number, windowWidth: number): object {
  const gutter = `max(0px, (100% - ${columnWidth}px) / 2)`;
  // A phone on its side has no room to spare.
  const isBesideInbox = windowWidth >= wideWindow && innerHeight >= lowWindow;
  return {
    headerStatusBarHeight: isBesideInbox ? inboxDrop : 0,
    headerLeftContainerStyle: { ...buttons, paddingStart: gutter },
    headerTitleContainerStyle: { flexShrink: 1 },
    headerRightContainerStyle: { ...buttons, paddingEnd: gutter },
  };
}

export const headerAcross: object = {
  headerLeftContainerStyle: buttons,
  headerRightContainerStyle: buttons,
};

export const titleBetweenButtons: object = {
  // The title may reach into the padding of the buttons.
  headerTitleContainerStyle: { flexShrink: 1, marginHorizontal: -12 },
};
