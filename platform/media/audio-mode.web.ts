import type { AudioMode } from "./audio-mode.ts";

export type * from "./audio-mode.ts";

/** A browser has no audio session to set. */
export async function setAudioMode(_mode: AudioMode): Promise<void> {}
