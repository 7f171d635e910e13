import type { VoiceSocket } from "#shared/voice/voice-stream.ts";

/** The phone's WebSocket takes headers, which the types of the browser's don't know of. */
declare const WebSocket: new (
  url: string,
  protocols: undefined,
  options: { headers: Record<string, string> },
) => VoiceSocket;

export const openSocket = (url: string): VoiceSocket =>
  new WebSocket(url, undefined, { headers: { Origin: "tovela://" } });
