import { useEffect, useState, useSyncExternalStore } from "react";
import {
  confirmEchoes,
  isInScope,
  listUnsentSends,
  openThreadView,
  removeUnsentSends,
  subscribeUnsentSends,
} from "./outbox.ts";
import { createUnsentSend, discardUnsentSend, queueUnsentSend } from "./queue-send.ts";
import type { UnsentSend, UnsentSendPayload } from "./unsent-send.ts";

export interface ThreadFeedback {
  /** What went wrong in the chat on screen; "" for nothing. */
  error: string;
  /** Does nothing once another chat is on screen. */
  setError(text: string): void;
  /** The chat was loaded: its error is out of date. */
  refreshed(threadKey?: string): void;
  /** The chat's messages that the server's copy doesn't stand for yet. */
  unsentSends: UnsentSend[];
  sendAttempt(payload: UnsentSendPayload): UnsentSend;
  send(entry: UnsentSend, isForced?: boolean): Promise<boolean>;
  discard(entry: UnsentSend): void;
}

/**
 * Binds the chat on screen to the outbox. `shown` are the numbers of the user's messages that it
 * shows; absent while it still shows another chat. `arrived` are the nonces of the messages that the
 * server has got, whether or not its answer came through.
 */
export function useThreadFeedback(
  threadKey: string | undefined,
  newNonce: () => string,
  shown: ReadonlySet<number> | undefined,
  arrived: ReadonlySet<string | undefined> = none,
): ThreadFeedback {
  const entries = useSyncExternalStore(subscribeUnsentSends, listUnsentSends, listUnsentSends);
  const [notice, setNotice] = useState({ threadKey, text: "" });
  if (notice.threadKey !== threadKey) setNotice({ threadKey, text: "" });

  const setTextFor = (key: string | undefined, text: string) =>
    setNotice((current) => (current.threadKey === key ? { threadKey: key, text } : current));

  useEffect(() => (threadKey ? openThreadView(threadKey) : undefined), [threadKey]);
  useEffect(() => {
    if (threadKey && shown) confirmEchoes(threadKey, shown);
  }, [threadKey, shown]);
  useEffect(
    () => removeUnsentSends(({ clientNonce }) => arrived.has(clientNonce)),
    [arrived, entries],
  );

  return {
    error: notice.threadKey === threadKey ? notice.text : "",
    setError: (text) => setTextFor(threadKey, text),
    refreshed: (key = threadKey) => setTextFor(key, ""),
    unsentSends: entries.filter(
      (entry) =>
        entry.payload.originThreadKey === threadKey &&
        isInScope(entry) &&
        !arrived.has(entry.clientNonce) &&
        (entry.acceptedSeq === undefined || !shown?.has(entry.acceptedSeq)),
    ),
    sendAttempt: (payload) => createUnsentSend(payload, newNonce),
    send: queueUnsentSend,
    discard: discardUnsentSend,
  };
}

const none: ReadonlySet<string> = new Set();

/** The composer may be emptied unless the person went on writing. */
export function settleComposer(sent: unknown, current: unknown): { clearComposer: boolean } {
  return { clearComposer: JSON.stringify(sent) === JSON.stringify(current) };
}
