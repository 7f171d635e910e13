/*
 * A thread's messages are turned into what the screen reads in two steps: replies between bots are
 * folded first, and the view is then built from that fold, the opened markers and the dismissed
 * questions. Those last two are state of the screen and go through functional updates, so the
 * callbacks stay the same between renders. Each step is memoized, so opening a marker doesn't fold
 * the messages again.
 */
import { useCallback, useMemo, useState } from "react";
import { shouldShowBotSenderName } from "#shared/thread/bot-mentions.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { foldPeerReplies, type PeerFold } from "#shared/thread/peer-replies.ts";
import { type ChoiceDismissals, reactionView, type ReactionView } from "./reaction-view.ts";

export interface ThreadTranscript {
  showBotSenderName: boolean;
  peerTranscript: PeerFold;
  reactionView: ReactionView;
  expandedPeerMarkers: ReadonlySet<string>;
  setExpandedPeerMarkers: (change: (expanded: ReadonlySet<string>) => ReadonlySet<string>) => void;
  /** Puts a question aside on this screen alone. */
  dismissChoice: (messageId: string, question: string) => void;
  togglePeerReplies: (markerId: string) => void;
}

/**
 * One shared list as the default: a new `[]` in every render would defeat the memos below.
 */
const noMessages: LoadedMessage[] = [];

function withDismissal(dismissals: ChoiceDismissals, messageId: string, question: string) {
  const questions = dismissals.get(messageId);
  // Returning the same map lets React see that nothing has changed.
  if (questions?.has(question)) return dismissals;
  // Copies both the map and its set, as the old ones belong to the current state. For a first
  // question, `new Set(undefined)` is simply empty.
  return new Map(dismissals).set(messageId, new Set(questions).add(question));
}

function toggled(markers: ReadonlySet<string>, markerId: string) {
  const next = new Set(markers);
  // `delete` returns false when the marker wasn't there, and only then is it added.
  if (!next.delete(markerId)) next.add(markerId);
  return next;
}

/** Turns the messages of a thread into what is read on the screen. */
export function useThreadTranscript(
  messages: LoadedMessage[] = noMessages,
  inGroup = false,
): ThreadTranscript {
  const [dismissals, setDismissals] = useState<ChoiceDismissals>(new Map());
  const [expandedPeerMarkers, setExpandedPeerMarkers] = useState<ReadonlySet<string>>(new Set());
  const peerTranscript = useMemo(
    () => foldPeerReplies(messages, { includePeerReceipts: true }),
    [messages],
  );
  const view = useMemo(
    () => reactionView(peerTranscript, expandedPeerMarkers, dismissals),
    [peerTranscript, expandedPeerMarkers, dismissals],
  );
  const showBotSenderName = useMemo(() => {
    // A bot is listed once for each of its messages, so the list may hold duplicates.
    const speakers = messages.filter(({ role }) => role === "bot").map(({ botId }) => botId);
    return shouldShowBotSenderName({ isGroup: inGroup, speakerBotIds: speakers });
  }, [messages, inGroup]);
  const dismissChoice = useCallback(
    (messageId: string, question: string) =>
      setDismissals((current) => withDismissal(current, messageId, question)),
    [],
  );
  const togglePeerReplies = useCallback(
    (markerId: string) => setExpandedPeerMarkers((current) => toggled(current, markerId)),
    [],
  );
  return {
    showBotSenderName,
    peerTranscript,
    reactionView: view,
    expandedPeerMarkers,
    setExpandedPeerMarkers,
    dismissChoice,
    togglePeerReplies,
  };
}
