/** Goes beside the `onPress` of a text. On a page, such a text hears only the mouse by itself. */
export const enterKey = (_press: () => void): object => ({});
