import type { ComponentRef, Ref } from "react";
import type { View } from "react-native";

export type UseGrowsLater = (isWaiting: boolean) => Ref<ComponentRef<typeof View>>;

/**
 * Returns the ref for what will soon be taller in a chat's row, such as a picture's placeholder. A
 * phone's list holds its place at the newest row in view, so such a row grows upwards by itself.
 */
export const useGrowsLater: UseGrowsLater = () => null;
