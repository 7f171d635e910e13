import { useWindowDimensions } from "react-native";

/** Whether the window is as low as that of a phone on its side. The keyboard makes no difference. */
export const useLowWindow = (): boolean => useWindowDimensions().height < 500;
