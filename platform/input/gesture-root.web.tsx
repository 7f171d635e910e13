/** In a page gestures need nothing above them. */
export { View as GestureRoot } from "react-native";
