import { Keyboard, TextInput } from "react-native";

/** Whether a text field has the focus. */
export const isTyping = (): boolean => Boolean(TextInput.State.currentlyFocusedInput());

/** Takes the focus out of the text field that has it. */
export const stopTyping = (): void => Keyboard.dismiss();

/** So that the answer to what was typed is seen. With keys of one's own the focus stays in the field. */
export const hideKeyboard = stopTyping;
