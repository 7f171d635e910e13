import { useWindowDimensions } from "react-native";
import { lowWindow } from "./overlay-look.ts";

/** Whether the window is as low as that of a phone on its side. The keyboard makes no difference. */
export const useLowWindow = (): boolean => useWindowDimensions().height < lowWindow;
