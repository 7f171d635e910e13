import type { ComponentRef, Ref } from "react";
import type { View } from "react-native";

export type UseGrowsLater = (isWaiting: boolean) => Ref<ComponentRef<typeof View>>;

/**
 * Returns the ref for a placeholder in a chat's row that something taller will replace. A phone's
 * list holds its place at the newest row in view, so such a row grows upwards by itself.
 */
export const useGrowsLater: UseGrowsLater = () => null;
