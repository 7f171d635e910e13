/** A page has no say in what its browser keeps. */
export const clearPictures = (): void => {};
