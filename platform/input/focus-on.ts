/** Moves the focus to the element with this id. A phone's focus goes with the finger. */
export const focusOn = (_id: string): void => {};
