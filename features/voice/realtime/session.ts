/*
 * Runs one realtime call: it claims the device's audio, goes through prepare, prelude and ticket,
 * then joins microphone and speaker to a voice stream. Captured sound goes straight to the stream,
 * while what the server sends becomes commands for the audio module, run one after another. Any
 * failure, a hang-up or the server's `done` leads to the same `close`, which aborts the shared
 * signal, reports the end once, waits for work under way and then stops and releases the audio.
 */
import type { VoiceStreamEvent } from "#contract/models/voice-stream.ts";
import type { VoiceAudio, VoiceAudioEvents } from "#platform/media/voice-audio.ts";
import { newClientId } from "#shared/composer/client-id.ts";
import { createVoicePlayback } from "#shared/voice/voice-playback.ts";
import {
  connectVoiceStream,
  type VoiceStream,
  type VoiceStreamOptions,
} from "#shared/voice/voice-stream.ts";
import { failureMessage } from "../voice-context.ts";

export interface PlatformCallState {
  phase: "preparing" | "ringing" | "connecting" | "connected" | "ended";
  /** When a failure has ended the call. */
  error?: string | undefined;
  /**
   * Set together with "connected", in milliseconds since the epoch.
   */
  startedAt?: number;
}

export type CallText = Extract<VoiceStreamEvent, { type: "text" }>;

export interface PlatformSessionOptions extends Pick<VoiceStreamOptions, "socketFactory"> {
  audio: VoiceAudio;
  /** Claims the device's audio, and resolves with what gives it back. */
  claim: (cancel: () => Promise<void>) => Promise<() => void>;
  prepare: (signal: AbortSignal) => Promise<void>;
  prelude: (signal: AbortSignal) => Promise<void>;
  ticket: (signal: AbortSignal) => Promise<{ url: string; ticket: string }>;
  /** Throws when the call may not go on. */
  check: () => void;
}

/** One realtime call, from claiming the audio to the end of the stream. It starts at once. */
export function startPlatformVoiceSession(
  options: PlatformSessionOptions,
  onState: (state: PlatformCallState) => void,
  onText: (text: CallText) => void,
) {
  const { audio, socketFactory } = options;
  const sessionId = newClientId();
  const lifetime = new AbortController();
  const { signal } = lifetime;
  // "preparing" is only the starting value and isn't reported: the first state `onState` gets is
  // "ringing".
  let phase: PlatformCallState["phase"] = "preparing";
  // `stopAudio` waits for both of these chains. Each ends in a catch, so a failure in them can't
  // keep the audio from being released.
  let startup = Promise.resolve();
  let commands = Promise.resolve();
  let closing: Promise<void> | undefined;
  let releaseAudio: (() => void) | undefined;
  let stream: VoiceStream | undefined;
  let isReady = false;
  const responses = new Set<string>();
  // Sequence numbers of captured chunks for which the server has not yet sent an `inputAck`.
  const unacknowledged = new Set<number>();
  // `stream` is read when playback ends, not here, where it is still undefined.
  const playback = createVoicePlayback((responseId) => stream?.playbackDone(responseId));

  function report(state: PlatformCallState) {
    phase = state.phase;
    onState(state);
  }

  function check() {
    if (signal.aborted) throw new Error("通话已结束");
    options.check();
  }

  // Only the first end counts: `close` hands a later failure the closing already under way, so its
  // message is not reported.
  const fail = (failure: unknown) => void close(failureMessage(failure, "实时通话失败"));

  /** For what stream and microphone report: it is dropped after the end, and a failure is the end. */
  function guarded<Event>(handle: (event: Event) => void) {
    return (event: Event) => {
      try {
        check();
        handle(event);
      } catch (failure) {
        fail(failure);
      }
    };
  }

  /** The audio module gets one command at a time, in the order of their causes. */
  function command(run: () => Promise<void>) {
    // The check runs when the command's turn comes, so whatever was still queued at the hang-up is
    // skipped. The catch leaves the chain resolved for the next command and for `stopAudio`.
    commands = commands.then(check).then(run).catch(fail);
  }

  function follow<Name extends keyof VoiceAudioEvents>(
    name: Name,
    handle: (event: VoiceAudioEvents[Name]) => void,
  ) {
    const subscription = audio.addListener(name, (event) => {
      // Events that carry another session's id are ignored.
      if (event.sessionId === sessionId) guarded(handle)(event);
    });
    signal.addEventListener("abort", () => subscription.remove());
  }

  async function open() {
    // The check is repeated after each wait, since the call may have ended meanwhile; without it
    // an ended call would report "ringing" or "connecting" again.
    check();
    await options.prepare(signal);
    check();
    report({ phase: "ringing" });
    await options.prelude(signal);
    check();
    report({ phase: "connecting" });
    const ticket = await options.ticket(signal);
    check();
    follow("audio", ({ seq, audio: chunk }) => {
      unacknowledged.add(seq);
      stream?.appendBase64(chunk, seq);
    });
    follow("playbackDone", ({ responseId }) => playback.played(responseId));
    follow("error", ({ message }) => fail(new Error(message)));
    stream = connectVoiceStream({ ...ticket, signal, socketFactory, onEvent: guarded(receive) });
  }

  function begin(hasAcknowledgements: boolean) {
    // A repeated `ready` must not start the microphone twice.
    if (isReady) return;
    if (!hasAcknowledgements) throw new Error("请更新服务器后使用手机实时通话");
    isReady = true;
    command(async () => {
      await audio.start(sessionId).catch((cause: unknown) => {
        throw new Error(failureMessage(cause, "无法录音，请检查麦克风"), { cause });
      });
      // A hang-up while the microphone was opening must not be followed by "connected".
      check();
      report({ phase: "connected", startedAt: Date.now() });
    });
  }

  function receive(event: VoiceStreamEvent) {
    switch (event.type) {
      case "ready":
        begin(event.inputAcknowledgements === true);
        break;
      case "inputAck":
        // `delete` is false for a number that is unknown or already acknowledged: with 1 pending,
        // the answers 1, 1, 2 give one `ackCapture`.
        if (!unacknowledged.delete(event.captureSeq)) break;
        command(() => audio.ackCapture(sessionId, event.captureSeq));
        break;
      case "audio":
        // A response comes in many chunks but is enqueued once, at its first.
        if (!responses.has(event.responseId)) playback.enqueue(event.responseId);
        responses.add(event.responseId);
        command(() => audio.play(sessionId, event.audio, event.responseId));
        break;
      case "responseEnd":
        command(() => audio.finishResponse(sessionId, event.responseId));
        playback.end(event.responseId);
        break;
      case "interrupt":
        // An interruption silences all responses heard of so far, and also the named one if no
        // audio of it has arrived.
        for (const id of [...responses, event.responseId]) playback.interrupt(id);
        command(() => audio.interrupt(sessionId, event.responseId));
        break;
      case "text":
        onText(event);
        break;
      case "error":
        // `guarded` catches this and ends the call with the server's message.
        throw new Error(event.message);
      case "done":
        void close();
        break;
      default:
        event satisfies never;
    }
  }

  function close(error?: string): Promise<void> {
    if (closing) return closing;
    // `closing` is set before the abort, so that a `close` set off by the abort gets this promise
    // and doesn't start a second one.
    closing = stopAudio();
    lifetime.abort();
    report({ phase: "ended", error });
    return closing;
  }

  /** `stop` has to be the module's last command: a `start` after it would open the microphone. */
  async function stopAudio() {
    await startup;
    await commands;
    await audio.stop(sessionId).catch(() => {});
    releaseAudio?.();
  }

  async function claimAndOpen() {
    releaseAudio = await options.claim(() => close());
    // When the call ended during the claim, nothing is opened and the claim is given back at once.
    if (signal.aborted) releaseAudio();
    else startup = open().catch(fail);
  }

  claimAndOpen().catch(fail);

  return {
    /** Resolves when microphone and speaker are free. */
    close: () => close(),
    mute(isMuted: boolean) {
      // Before "connected" and after the end the request is dropped, not kept for later.
      if (phase === "connected") command(() => audio.setMuted(sessionId, isMuted));
    },
    phase: () => phase,
  };
}
