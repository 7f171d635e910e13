/** What a header's buttons have to add themselves to keep off the window's edge. */
export const headerEdge: number = 0;

/** Screen options that shorten a title at the start of a header before it runs into the buttons. */
export const titleBeforeButtons: object = {};

/** Screen options that shorten a title before it runs into long text buttons. Phones do that themselves. */
export const titleBetweenButtons: object = {};
