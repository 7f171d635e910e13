import {
  type VoiceStreamClientEvent,
  type VoiceStreamEvent,
  VoiceStreamEventSchema,
} from "#contract/models/voice-stream.ts";
import { bytesToBase64 } from "../net/base64.ts";

const READY_TIMEOUT_MS = 20_000;
const MAX_UNSENT_BYTES = 1_048_576;
/** About a second of speech. */
const MAX_CHUNK_LENGTH = 44_000;
const MAX_UNCONFIRMED_LENGTH = 10 * MAX_CHUNK_LENGTH;

/** What the stream uses of a WebSocket. */
export interface VoiceSocket {
  /** A phone's socket doesn't tell. */
  readonly bufferedAmount?: number;
  send(text: string): void;
  close(): void;
  addEventListener(type: "open" | "error" | "close", listener: () => void): void;
  addEventListener(type: "message", listener: (event: { data: unknown }) => void): void;
}

export interface VoiceStreamOptions {
  url: string;
  ticket: string;
  /** Shuts the stream down without an event. */
  signal: AbortSignal;
  socketFactory?: ((url: string) => VoiceSocket) | undefined;
  /** Gets the server's messages, and at most one "error" for whatever else ends the stream. */
  onEvent: (event: VoiceStreamEvent) => void;
}

export type VoiceStream = ReturnType<typeof connectVoiceStream>;

/** Opens the socket of a realtime call. It never reconnects: a ticket is good for one stream. */
export function connectVoiceStream(options: VoiceStreamOptions) {
  const { url, ticket, signal, socketFactory, onEvent } = options;
  const socket: VoiceSocket = socketFactory?.(url) ?? new WebSocket(url);
  const readyTimer = setTimeout(() => fail("语音连接超时"), READY_TIMEOUT_MS);
  let state: "opening" | "ready" | "closed" = "opening";
  let confirmsInput = false;
  /** The lengths of the chunks that the server hasn't confirmed, by their numbers. */
  const unconfirmed = new Map<number, number>();

  function close() {
    if (state === "closed") return;
    state = "closed";
    clearTimeout(readyTimer);
    signal.removeEventListener("abort", close);
    socket.close();
  }

  function fail(message: string) {
    if (state === "closed") return;
    close();
    onEvent({ type: "error", message });
  }

  function receive(frame: unknown) {
    if (state === "closed") return;
    try {
      const event = VoiceStreamEventSchema.parse(JSON.parse(String(frame)));
      if (event.type === "ready") {
        state = "ready";
        confirmsInput = event.inputAcknowledgements === true;
        clearTimeout(readyTimer);
      }
      if (event.type === "inputAck") unconfirmed.delete(event.captureSeq);
      onEvent(event);
      if (event.type === "error" || event.type === "done") close();
    } catch {
      fail("语音响应无效");
    }
  }

  function send(event: VoiceStreamClientEvent) {
    const allowedIn = event.type === "authenticate" ? "opening" : "ready";
    if (state === allowedIn) socket.send(JSON.stringify(event));
  }

  /** Speech that piles up behind a slow network would arrive too late to be answered. */
  function isTooSlow() {
    const waiting = [...unconfirmed.values()].reduce((sum, length) => sum + length, 0);
    return (socket.bufferedAmount ?? 0) > MAX_UNSENT_BYTES || waiting > MAX_UNCONFIRMED_LENGTH;
  }

  function appendBase64(audio: string, captureSeq?: number) {
    if (state !== "ready") return;
    if (confirmsInput && captureSeq !== undefined) unconfirmed.set(captureSeq, audio.length);
    if (isTooSlow() || audio.length > MAX_CHUNK_LENGTH) fail("语音网络连接过慢");
    else send({ type: "audio", audio, captureSeq });
  }

  socket.addEventListener("open", () => send({ type: "authenticate", version: 1, ticket }));
  socket.addEventListener("error", () => fail("无法连接语音服务"));
  socket.addEventListener("close", () => fail("语音连接已断开"));
  socket.addEventListener("message", ({ data }) => receive(data));
  if (signal.aborted) close();
  else signal.addEventListener("abort", close, { once: true });

  return {
    close,
    appendBase64,
    append: (bytes: Uint8Array) => appendBase64(bytesToBase64(bytes)),
    playbackDone: (responseId: string) => send({ type: "playbackDone", responseId }),
    finishInput: () => send({ type: "finishInput" }),
  };
}
