import { FadeOut } from "react-native-reanimated";

/** How an animated view leaves, over so many milliseconds. */
export const fadeAway = (duration: number): FadeOut | undefined => FadeOut.duration(duration);
