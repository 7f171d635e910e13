/** What a header's buttons have to add themselves to keep off the window's edge. */
export const headerEdge: number = 0;

/**
 * Screen options that keep a header in line with its surroundings: with the column below it, as wide
 * as people like to read, and with the buttons above the inbox at its side. A phone's header spans
 * the screen and has its place.
 */
export const headerInLine = (_columnWidth: number, _windowWidth: number): object => ({});

/** Screen options for a header above something that spans the window. */
export const headerAcross: object = {};

/** Screen options that give a title the room up to long text buttons at both sides. */
export const titleBetweenButtons: object = {};
