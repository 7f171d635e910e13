/** The keyboard on the screen, and how far it has risen. */
export {
  KeyboardController,
  KeyboardEvents,
  KeyboardProvider,
  type NativeEvent,
  useKeyboardHandler,
} from "react-native-keyboard-controller";
