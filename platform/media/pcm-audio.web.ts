// Raw sound through a browser's Web Audio: one channel of 16-bit little-endian samples.

const SAMPLE_RATE = 16_000;
const CHUNK_SAMPLES = SAMPLE_RATE / 10;

/** Runs on the audio thread. It averages the device's samples down to our rate. */
const captureProcessor = `registerProcessor("capture", class extends AudioWorkletProcessor {
  chunk = new Int16Array(${CHUNK_SAMPLES});
  filled = 0;
  sum = 0;
  count = 0;
  due = 0;
  process([[samples = []]]) {
    for (const sample of samples) {
      this.sum += sample;
      this.count += 1;
      this.due += ${SAMPLE_RATE} / sampleRate;
      if (this.due < 1) continue;
      const value = Math.max(-1, Math.min(1, this.sum / this.count)) * 32767;
      this.sum = this.count = 0;
      for (; this.due >= 1; this.due -= 1) {
        this.chunk[this.filled] = value;
        this.filled = (this.filled + 1) % this.chunk.length;
        if (this.filled === 0) this.port.postMessage(this.chunk);
      }
    }
    return true;
  }
});`;

/**
 * In Safari a context that wasn't made in the course of a press begins suspended, and may run only
 * once the microphone is open.
 */
export const runWithMicrophone = (context: AudioContext): void =>
  void context.resume().catch(() => {}); // it was closed before it ran

/** Hands on a tenth of a second at a time, until the context is closed. */
export async function capturePcm(
  context: AudioContext,
  stream: MediaStream,
  onChunk: (bytes: Uint8Array) => void,
): Promise<void> {
  runWithMicrophone(context);
  const address = URL.createObjectURL(new Blob([captureProcessor], { type: "text/javascript" }));
  await context.audioWorklet.addModule(address).finally(() => URL.revokeObjectURL(address));
  const node = new AudioWorkletNode(context, "capture");
  node.port.addEventListener("message", ({ data }: MessageEvent<Int16Array>) =>
    onChunk(new Uint8Array(data.buffer)),
  );
  node.port.start();
  // The node is silent, but some browsers run only what leads to the speaker.
  context.createMediaStreamSource(stream).connect(node).connect(context.destination);
}

/** Plays chunks one after another, and tells when a finished response has been played. */
export function createPcmSpeaker(context: AudioContext, onPlayed: (responseId: string) => void) {
  const queued = new Map<AudioBufferSourceNode, { responseId: string; endsAt: number }>();
  const finished = new Set<string>();
  const interrupted = new Set<string>();

  function settle(id: string) {
    const isPlaying = [...queued.values()].some(({ responseId }) => responseId === id);
    if (!isPlaying && finished.delete(id)) onPlayed(id);
  }

  return {
    play(bytes: Uint8Array, responseId: string) {
      const samples = new Int16Array(bytes.buffer, 0, Math.floor(bytes.length / 2));
      if (samples.length === 0 || interrupted.has(responseId)) return;
      const buffer = context.createBuffer(1, samples.length, SAMPLE_RATE);
      buffer.getChannelData(0).set(Float32Array.from(samples, (sample) => sample / 32_768));
      const source = new AudioBufferSourceNode(context, { buffer });
      const startsAt = Math.max(context.currentTime, [...queued.values()].at(-1)?.endsAt ?? 0);
      queued.set(source, { responseId, endsAt: startsAt + buffer.duration });
      source.addEventListener("ended", () => {
        queued.delete(source);
        settle(responseId);
      });
      source.connect(context.destination);
      source.start(startsAt);
    },
    finish(responseId: string) {
      finished.add(responseId);
      settle(responseId);
    },
    interrupt(id: string) {
      interrupted.add(id);
      for (const [source, { responseId }] of queued) {
        if (responseId !== id) continue;
        queued.delete(source);
        source.stop();
      }
    },
  };
}
