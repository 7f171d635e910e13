import { bytesToBase64 } from "#shared/net/base64.ts";
import { createListeners } from "#shared/state/listeners.ts";
import { capturePcm, createPcmSpeaker } from "./pcm-audio.ts";
import type { VoiceAudio, VoiceAudioEvents } from "./voice-audio.ts";

export type * from "./voice-audio.ts";

/** Ten seconds. A connection that died without a word shows in no other way. */
const MAX_UNACKNOWLEDGED_CHUNKS = 100;

interface Session {
  context: AudioContext;
  speaker: ReturnType<typeof createPcmSpeaker>;
  tracks: MediaStreamTrack[];
  unacknowledged: Set<number>;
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
  const session: Session = { context, speaker, tracks: [], unacknowledged: new Set() };
  sessions.set(sessionId, session);
  const stream = await navigator.mediaDevices.getUserMedia({ audio: { echoCancellation: true } });
  session.tracks = stream.getTracks();
  // The microphone was unplugged, or the permission taken back.
  for (const track of session.tracks) track.addEventListener("ended", () => fail(""));
  let seq = 0;
  await capturePcm(context, stream, (chunk) => {
    seq += 1;
    session.unacknowledged.add(seq);
    if (session.unacknowledged.size > MAX_UNACKNOWLEDGED_CHUNKS) fail("语音网络连接过慢");
    else events.audio.notify({ sessionId, seq, audio: bytesToBase64(chunk) });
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
  ackCapture: async (sessionId, seq) => void sessions.get(sessionId)?.unacknowledged.delete(seq),
  async setMuted(sessionId, isMuted) {
    for (const track of sessions.get(sessionId)?.tracks ?? []) track.enabled = !isMuted;
  },
  addListener: (name, listener) => ({ remove: events[name].subscribe(listener) }),
};

/** A page that isn't served securely gets neither a microphone nor a worklet. */
export const nativeVoiceAudio = (): VoiceAudio | null =>
  typeof AudioWorkletNode === "function" ? voiceAudio : null;
