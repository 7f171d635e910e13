import { requireOptionalNativeModule } from "expo";

export interface VoiceAudioEvents {
  /** One chunk from the microphone, in Base64. */
  audio: { sessionId: string; seq: number; audio: string };
  /** Once for each response, when its last chunk has been played. */
  playbackDone: { sessionId: string; responseId: string };
  error: { sessionId: string; message: string };
}

/** Microphone and speaker of a realtime call. */
export interface VoiceAudio {
  /** Fails without a message when no microphone can be opened. */
  start(sessionId: string): Promise<void>;
  /** Also for a session that never started. */
  stop(sessionId: string): Promise<void>;
  /** Queues the chunk; doesn't wait for it to be played. */
  play(sessionId: string, audio: string, responseId: string): Promise<void>;
  finishResponse(sessionId: string, responseId: string): Promise<void>;
  interrupt(sessionId: string, responseId: string): Promise<void>;
  /** The server has taken this chunk. */
  ackCapture(sessionId: string, seq: number): Promise<void>;
  setMuted(sessionId: string, isMuted: boolean): Promise<void>;
  addListener<Name extends keyof VoiceAudioEvents>(
    name: Name,
    listener: (event: VoiceAudioEvents[Name]) => void,
  ): { remove(): void };
}

/** One of the app's own native parts, which a build may lack. */
export const nativeVoiceAudio = (): VoiceAudio | null =>
  requireOptionalNativeModule<VoiceAudio>("VelmorixVoiceAudio");
