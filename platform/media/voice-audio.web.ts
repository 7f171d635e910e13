import { bytesToBase64 } from "#shared/net/base64.ts";
import { createListeners } from "#shared/state/listeners.ts";
import { capturePcm, createPcmSpeaker } from "./pcm-audio.web.ts";
import type { VoiceAudio, VoiceAudioEvents } from "./voice-audio.ts";

export type * from "./voice-audio.ts";

interface Session {
  context: AudioContext;
  speaker: ReturnType<typeof createPcmSpeaker>;
  tracks: MediaStreamTrack[];
}

const sessions = new Map<string, Session>();

const events: {
  [Name in keyof VoiceAudioEvents]: ReturnType<typeof createListeners<[VoiceAudioEvents[Name]]>>;
} = { audio: createListeners(), playbackDone: createListeners(), error: createListeners() };

async function start(sessionId: string) {
  const fail = (message: string) => events.error.notify({ sessionId, message });
  const context = new AudioContext();
  const speaker = createPcmSpeaker(context, (responseId) =>
    events.playbackDone.notify({ sessionId, responseId }),
  );
  const session: Session = { context, speaker, tracks: [] };
  sessions.set(sessionId, session);
  const opening = navigator.mediaDevices.getUserMedia({ audio: { echoCancellation: true } });
  const stream = await opening.catch((cause: unknown) => {
    throw new Error("", { cause }); // a browser's own words aren't for people
  });
  session.tracks = stream.getTracks();
  // The microphone was unplugged, or the permission taken back.
  for (const track of session.tracks) track.addEventListener("ended", () => fail(""));
  let seq = 0;
  await capturePcm(context, stream, (chunk) => {
    seq += 1;
    events.audio.notify({ sessionId, seq, audio: bytesToBase64(chunk) });
  });
}

const voiceAudio: VoiceAudio = {
  start,
  async stop(sessionId) {
    const session = sessions.get(sessionId);
    sessions.delete(sessionId);
    for (const track of session?.tracks ?? []) track.stop();
    await session?.context.close();
  },
  play: async (sessionId, audio, responseId) =>
    sessions.get(sessionId)?.speaker.play(
      Uint8Array.from(atob(audio), (char) => char.charCodeAt(0)),
      responseId,
    ),
  finishResponse: async (sessionId, id) => sessions.get(sessionId)?.speaker.finish(id),
  interrupt: async (sessionId, id) => sessions.get(sessionId)?.speaker.interrupt(id),
  async ackCapture() {}, // a chunk is gone from here once it has been handed on
  async setMuted(sessionId, isMuted) {
    for (const track of sessions.get(sessionId)?.tracks ?? []) track.enabled = !isMuted;
  },
  addListener: (name, listener) => ({ remove: events[name].subscribe(listener) }),
};

/** A page that isn't served securely gets neither a microphone nor a worklet. */
export const nativeVoiceAudio = (): VoiceAudio | null =>
  typeof AudioWorkletNode === "function" ? voiceAudio : null;
