import { mediaHook } from "./media-hook.web.ts";

/** React Native's measure of the window would leave out what the keyboard covers. */
export const useLowWindow: () => boolean = mediaHook("(height < 500px)");
