/**
 * Goes onto what stands for another text, such as a shortened address, or for none, such as an icon.
 * Only browsers copy texts where they stand, and they then copy the other one.
 */
export const copiedAs = (_text: string): object => ({});
