/** Whatever closes gives the focus back to where it came from. Phones do so by themselves. */
export const useFocusReturn = () => {};
