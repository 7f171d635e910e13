/** Whether the person has asked the system for less motion. */
export { useReducedMotion } from "react-native-reanimated";
