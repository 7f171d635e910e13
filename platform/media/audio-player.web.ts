// oxlint-disable-next-line no-restricted-imports -- the library also plays through a page's audio element
export * from "./audio-player.ts";
