/** The same library plays through the page's own audio element. */
export * from "./audio-player.ts";
