import type { ComponentRef, Ref } from "react";
import type { View } from "react-native";

export type UseWheelZoom = (zoomBy: (factor: number) => void) => Ref<ComponentRef<typeof View>>;

/** Returns the ref for a view that a mouse wheel or a trackpad zooms. A phone has the pinch. */
export const useWheelZoom: UseWheelZoom = () => null;
