/*
 * Holds the reply and quote selection of one thread in a single state object, stored with the key
 * of the thread it belongs to.
 */
import { useState } from "react";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import type { ReplyState } from "./types.ts";

const nothing = {
  replyTarget: null as LoadedMessage | null,
  replyQuote: null as string | null,
  quoteTarget: null as LoadedMessage | null,
};

/** A reply belongs to the thread in which it was begun, and ends when that is cleared. */
export function useReply(
  threadKey: string | undefined,
  isThreadEmpty: boolean,
): ReplyState & { clearReply: () => void } {
  const [state, setState] = useState({ ...nothing, threadKey });
  const isGone = isThreadEmpty && (state.replyTarget ?? state.quoteTarget) !== null;
  // Resetting while rendering makes React render again before anything of the old thread is shown.
  // The new state has the current key and no targets, so the condition is false next time and this
  // can't loop.
  if (state.threadKey !== threadKey || isGone) setState({ ...nothing, threadKey });
  const change = (next: Partial<typeof nothing>) => setState((held) => ({ ...held, ...next }));
  return {
    replyTarget: state.replyTarget,
    replyQuote: state.replyQuote,
    quoteTarget: state.quoteTarget,
    setReplyTarget: (replyTarget) => change({ replyTarget }),
    setReplyQuote: (replyQuote) => change({ replyQuote }),
    setQuoteTarget: (quoteTarget) => change({ quoteTarget }),
    clearReply: () => change({ replyTarget: null, replyQuote: null }),
  };
}
