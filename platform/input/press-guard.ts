import type { PressableProps } from "react-native";

export * from "./rest.ts";

type Press = PressableProps["onPress"];

/** For a `Pressable`, after its other properties. While it rests it also has to look disabled. */
export const pressState = (disabled: boolean, isResting: boolean, onPress: Press): object => ({
  disabled: disabled || isResting,
  onPress,
});
