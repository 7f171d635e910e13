export type * from "./header-edge.ts";

/** The browser's header puts them right at the edge. */
export const headerEdge: number = 16;

export const titleBeforeButtons: object = {
  headerRightContainerStyle: { minWidth: "min-content" },
  headerTitleContainerStyle: { flexShrink: 1, marginEnd: 4 },
};

export const titleBetweenButtons: object = {
  headerLeftContainerStyle: { minWidth: "min-content" },
  headerRightContainerStyle: { minWidth: "min-content" },
  // The title may reach into the padding of the buttons.
  headerTitleContainerStyle: { flexShrink: 1, marginHorizontal: -12 },
};
