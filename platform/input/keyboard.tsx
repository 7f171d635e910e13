/** The keyboard on the screen, and how far it has risen. */
export {
  KeyboardController,
  KeyboardEvents,
  KeyboardProvider,
  type NativeEvent,
  useKeyboardHandler,
} from "react-native-keyboard-controller";

/** For a form that scrolls: a drag puts the keyboard away. */
export const keyboardDismissMode: "on-drag" | "none" = "on-drag";
