export type * from "./header-edge.ts";

/** The browser's header puts them right at the edge. */
export const headerEdge: number = 16;
