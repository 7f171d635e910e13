import { captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc } from "#client/api/rpc.ts";
import { subscribeThread } from "#client/api/thread-stream.ts";
import { applyMobileThreadEvent } from "#client/thread/thread-events.ts";
import { createBackOff } from "#shared/net/back-off.ts";
import { abortableDelay } from "#shared/net/cancellation.ts";
import { isRetryableError } from "#shared/net/failures.ts";
import { isRunWorking } from "#shared/runs/run-status.ts";
import { isDurableMessage } from "#shared/thread/live-messages.ts";
import type { LoadedThread, ThreadEvent } from "#shared/thread/loaded-thread.ts";
import { optionalText } from "#shared/thread/payload.ts";
import { spokenText } from "../reading/spoken-text.ts";
import { latestSpokenCallReply } from "../voice-chats.ts";
import type { CalledBot } from "./call-store.ts";

/** A stream ends by itself when nothing happens for a while. */
const NEXT_STREAM_MS = 250;
const FIRST_BACK_OFF_MS = 500;

export interface ReplyListener {
  onReply(messageId: string, text: string, runId: string | undefined): void;
  /** Comes after the run's reply, if it has one. `error` is given when the run failed. */
  onRunEnded(runId: string, error: string | undefined): void;
  /** Of any call in this thread. */
  onCallEnded(end: { callId?: string | undefined; farewell?: string | undefined }): void;
}

/** Follows the bot's thread for the replies of one call. Returns what stops it. */
export function watchReplies(
  { botId, spaceId }: CalledBot,
  callId: string,
  listener: ReplyListener,
): () => void {
  const watch = new AbortController();
  const { signal } = watch;
  const take = createReplyFinder(callId, listener);

  async function follow() {
    let thread: LoadedThread | undefined;
    let cursor = 0;
    const backOff = createBackOff(signal, FIRST_BACK_OFF_MS);
    function onEvent(event: ThreadEvent) {
      cursor = event.seq ?? cursor;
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
        await subscribeThread({ botId }, cursor, onEvent, signal, spaceId);
        backOff.reset();
        await abortableDelay(NEXT_STREAM_MS, signal);
      } catch (error) {
        if (!isRetryableError(error)) return;
        await backOff.wait(error);
      }
    }
  }

  void follow();
  return () => watch.abort();
}

/** Returns a function that takes the thread after each event, and tells the listener what is new. */
export function createReplyFinder(callId: string, listener: ReplyListener) {
  let lastReplyId: string | undefined;

  function offerReply({ messages, run, activeRuns = [] }: LoadedThread) {
    const reply = latestSpokenCallReply(messages.filter(isDurableMessage), callId);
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
      listener.onCallEnded({ callId: optionalText(payload, "callId"), farewell });
    }
    // A streamed piece finishes nothing, and there are many of them.
    if (type !== "thread.progress") offerReply(thread);
    if (!runId) return;
    if (type === "run.failed") listener.onRunEnded(runId, optionalText(payload, "error") ?? "");
    if (type === "run.completed" || type === "run.cancelled") listener.onRunEnded(runId, undefined);
  };
}
