import type { VoiceSocket } from "#shared/voice/voice-stream.ts";

/** A browser sends the page's own origin, and no other. */
export const openSocket = (url: string): VoiceSocket => new WebSocket(url);
