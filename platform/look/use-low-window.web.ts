import { mediaHook } from "./media-hook.web.ts";
import { lowWindow } from "./overlay-look.ts";

/** React Native's measure of the window would leave out what the keyboard covers. */
export const useLowWindow: () => boolean = mediaHook(`(height < ${lowWindow}px)`);
