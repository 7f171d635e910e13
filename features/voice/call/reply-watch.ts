import { captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc } from "#client/api/rpc.ts";
import { subscribeThread } from "#client/api/thread-stream.ts";
import { applyMobileThreadEvent } from "#client/thread/thread-events.ts";
import { createBackOff } from "#shared/net/back-off.ts";
import { abortableDelay, anySignal } from "#shared/net/cancellation.ts";
import { isRetryableError } from "#shared/net/failures.ts";
import { isRunWorking } from "#shared/runs/run-status.ts";
import { isDurableMessage } from "#shared/thread/live-messages.ts";
import type { LoadedThread, ThreadEvent } from "#shared/thread/loaded-thread.ts";
import { optionalText } from "#shared/thread/payload.ts";
import { spokenText } from "../reading/spoken-text.ts";
import { latestSpokenCallReply } from "../voice-chats.ts";
import { runningCallId } from "./call-store.ts";

/** A stream ends by itself when nothing happens for a while. */
const NEXT_STREAM_MS = 250;
const FIRST_BACK_OFF_MS = 500;
/**
 * A connection may die without a word. A stream waits 45 seconds for a sign of life, but a person on
 * the phone doesn't.
 */
const FIRST_PATIENCE_MS = 5000;
const LONGEST_PATIENCE_MS = 40_000;

export interface CallEnd {
  callId?: string | undefined;
  farewell?: string | undefined;
}

export interface ReplyListener {
  onReply(messageId: string, text: string, runId: string | undefined): void;
  /** Of any call in this thread. */
  onEnd(end: CallEnd): void;
  /** Comes after the run's reply, if it has one. `error` is given when the run failed. */
  onRunEnded?(runId: string, error: string | undefined): void;
}

export interface WatchOptions extends Pick<ReplyListener, "onRunEnded"> {
  /** Of the bot. The selected one if not given. */
  spaceId?: string | null;
  /** Whether the person has said something and now waits for the bot. */
  isWaiting?(): boolean;
  /** The thread can't be read any more, as when its bot was deleted. Nothing comes after this. */
  onLost?(): void;
}

/** Follows the bot's thread for the replies of the running call. Returns what stops it. */
export function watchReplies(
  botId: string,
  onReply: ReplyListener["onReply"],
  onEnd: ReplyListener["onEnd"],
  { spaceId, isWaiting = () => false, onRunEnded, onLost }: WatchOptions = {},
): () => void {
  const watch = new AbortController();
  const { signal } = watch;
  const take = createReplyFinder(runningCallId(), { onReply, onEnd, onRunEnded });

  async function follow() {
    let thread: LoadedThread | undefined;
    let cursor = 0;
    const backOff = createBackOff(signal, FIRST_BACK_OFF_MS);
    let stream = new AbortController();
    const noteSignOfLife = watchSilence(isWaiting, () => stream.abort(), signal);
    function onEvent(event: ThreadEvent) {
      noteSignOfLife();
      cursor = event.seq ?? cursor;
      if (event.type === "bot.deleted") {
        // It may have been another bot. Asked for the thread again, the server says whether it is left.
        thread = undefined;
        stream.abort();
      }
      thread &&= applyMobileThreadEvent(thread, event);
      if (thread && !signal.aborted) take(thread, event);
    }
    while (!signal.aborted) {
      try {
        if (!thread) {
          const requestContext = await captureApiRequestContext(spaceId);
          thread = await rpc("threads/get", { botId }, { requestContext, signal });
          cursor = thread.cursor ?? 0;
          take(thread); // after a failed first try, the reply to the first turn may be there already
        }
        stream = new AbortController();
        const reading = anySignal([signal, stream.signal]);
        await subscribeThread({ botId }, cursor, onEvent, reading, spaceId);
        backOff.reset();
        await abortableDelay(NEXT_STREAM_MS, signal);
      } catch (error) {
        if (!isRetryableError(error)) {
          if (!signal.aborted) onLost?.();
          return;
        }
        await backOff.wait(error);
      }
    }
  }

  void follow();
  return () => watch.abort();
}

/** Calls `onSilence` while someone waits in vain, each time a little later. Returns what resets it. */
function watchSilence(isWaiting: () => boolean, onSilence: () => void, signal: AbortSignal) {
  const step = 500;
  let silence = 0;
  let patience = FIRST_PATIENCE_MS;
  const timer = setInterval(() => {
    silence = isWaiting() ? silence + step : 0;
    if (silence < patience) return;
    silence = 0;
    patience = Math.min(patience * 2, LONGEST_PATIENCE_MS);
    onSilence();
  }, step);
  signal.addEventListener("abort", () => clearInterval(timer));
  return () => {
    silence = 0;
    patience = FIRST_PATIENCE_MS;
  };
}

/** Returns a function that takes the thread after each event, and tells the listener what is new. */
export function createReplyFinder(ownId: string, listener: ReplyListener) {
  let lastReplyId: string | undefined;

  function offerReply({ messages, run, activeRuns = [] }: LoadedThread) {
    const reply = latestSpokenCallReply(messages.filter(isDurableMessage), ownId);
    if (!reply || reply.id === lastReplyId) return;
    // A run that waits has asked something, and nobody could answer what the call doesn't say.
    const isUnfinished = [...activeRuns, ...(run ? [run] : [])].some(
      ({ id, status }) => isRunWorking(status) && (reply.runId ?? id) === id,
    );
    const text = isUnfinished ? "" : spokenText(reply);
    if (!text) return;
    lastReplyId = reply.id;
    listener.onReply(reply.id, text, reply.runId);
  }

  return (thread: LoadedThread, event?: ThreadEvent) => {
    const { type, runId, payload } = event ?? {};
    if (type === "thread.call.ended") {
      const farewell = optionalText(payload, "farewell");
      listener.onEnd({ callId: optionalText(payload, "callId"), farewell });
    }
    // A streamed piece finishes nothing, and there are many of them.
    if (type !== "thread.progress") offerReply(thread);
    if (!runId) return;
    if (type === "run.failed") listener.onRunEnded?.(runId, optionalText(payload, "error") ?? "");
    if (type === "run.completed" || type === "run.cancelled")
      listener.onRunEnded?.(runId, undefined);
  };
}
