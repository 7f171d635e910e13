import { bytesToBase64 } from "#shared/net/base64.ts";
import type { Microphone, Recorder, Recording, RecordingKind } from "./microphone.ts";
import { runWithMicrophone } from "./pcm-audio.web.ts";

export type * from "./microphone.ts";

// The library's own recorder for browsers leaves the microphone open when it is released between
// `prepare` and `record`.
export const microphone: Microphone = {
  isAllowed,
  async requestPermission() {
    if (await isAllowed()) return true;
    try {
      // A browser asks only those who open the microphone.
      closeTracks(await navigator.mediaDevices.getUserMedia({ audio: true }));
      return true;
    } catch (failure) {
      // Nobody has refused where there is none. Who then opens it says what is missing.
      return failure instanceof DOMException && failure.name === "NotFoundError";
    }
  },
  newRecorder,
};

async function isAllowed() {
  try {
    return (await navigator.permissions.query({ name: "microphone" })).state === "granted";
  } catch {
    return false; // not every browser tells
  }
}

function closeTracks(stream: MediaStream) {
  for (const track of stream.getTracks()) track.stop();
}

function newRecorder(kind: RecordingKind, onLost: () => void): Recorder {
  const chunks: Blob[] = [];
  let stream: MediaStream | undefined;
  let recorder: MediaRecorder | undefined;
  let meter: ReturnType<typeof createMeter> | undefined;
  let stopped: Promise<unknown> | undefined;
  let limit: ReturnType<typeof setTimeout> | undefined;

  function end() {
    if (recorder?.state === "recording") recorder.stop();
  }

  return {
    async prepare() {
      stream = await navigator.mediaDevices.getUserMedia({ audio: { channelCount: 1 } });
      // The microphone was unplugged, or the permission taken back. The recorder then ends itself.
      for (const track of stream.getTracks()) track.addEventListener("ended", onLost);
      const mimeType = MediaRecorder.isTypeSupported("audio/mp4") ? "audio/mp4" : undefined;
      const audioBitsPerSecond = kind === "clip" ? 128_000 : 64_000;
      recorder = new MediaRecorder(stream, { mimeType, audioBitsPerSecond });
      recorder.addEventListener("dataavailable", ({ data }) => chunks.push(data));
      if (kind === "clip") meter = createMeter(stream);
    },
    record(limitSeconds) {
      recorder?.start();
      stopped = new Promise((resolve) => recorder?.addEventListener("stop", resolve));
      if (limitSeconds !== undefined) limit = setTimeout(end, limitSeconds * 1000);
    },
    level: () => meter?.level(),
    async stop() {
      clearTimeout(limit);
      end();
      if (stream) closeTracks(stream);
      meter?.close();
      await stopped;
      const sound = new Blob(chunks, { type: chunks[0]?.type.split(";")[0] });
      return sound.size > 0 ? recordingOf(sound) : undefined;
    },
  };
}

function createMeter(stream: MediaStream) {
  const context = new AudioContext();
  runWithMicrophone(context);
  // About as many samples as come between two readings, so that no syllable slips through.
  const analyser = new AnalyserNode(context, { fftSize: 8192 });
  const samples = new Float32Array(analyser.fftSize);
  context.createMediaStreamSource(stream).connect(analyser);
  return {
    level() {
      analyser.getFloatTimeDomainData(samples);
      const power = samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length;
      return Math.max(-160, 10 * Math.log10(power));
    },
    close: () => void context.close().catch(() => {}),
  };
}

const recordingOf = (sound: Blob): Recording => ({
  mimeType: sound.type === "audio/mp4" ? "audio/m4a" : sound.type,
  size: () => sound.size,
  readBase64: async () => bytesToBase64(new Uint8Array(await sound.arrayBuffer())),
  remove() {}, // it was only ever in memory
});
