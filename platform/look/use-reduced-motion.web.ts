import { mediaHook } from "./media-hook.web.ts";

/** Asks the browser itself: the animation library's own hook would bring that library to the start. */
export const useReducedMotion: () => boolean = mediaHook("(prefers-reduced-motion: reduce)");
