/** What a header's buttons have to add themselves to keep off the window's edge. */
export const headerEdge: number = 0;
