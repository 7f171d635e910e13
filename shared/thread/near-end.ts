/** Closer than this to the newest end, in points, a list follows what arrives. */
export const nearEnd = 80;
