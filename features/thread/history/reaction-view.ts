import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import type { MessageReaction } from "#contract/reactions.ts";
import { applyLocalChoiceDismissals } from "#features/messages/presentation/choices.ts";
import { hasVisibleMessagePresentation } from "#features/messages/presentation/segments.ts";
import { projectBotMentions } from "#shared/thread/bot-mentions.ts";
import { filterChanged, mapChanged, withChanges } from "#shared/thread/keep-identity.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { expandPeerReplies, type PeerFold } from "#shared/thread/peer-replies.ts";
import { projectMessageReactions } from "#shared/thread/reactions.ts";

/** The questions that were put aside on this screen, by their message. */
export type ChoiceDismissals = ReadonlyMap<string, ReadonlySet<string>>;

/** What the reader sees of a thread. */
export interface ReactionView {
  visibleMessages: LoadedMessage[];
  /** How often each reaction was given, by message. */
  reactions: ReadonlyMap<string, ReadonlyMap<MessageReaction, number>>;
  /** The new bots that a message presents, by its id. */
  mentions: ReadonlyMap<string, MessageBlockOf<"child_bot">[]>;
  /** Where the message went that announced nothing but new bots. */
  foldedInto: ReadonlyMap<string, string>;
}

export function reactionView(
  fold: PeerFold,
  expandedMarkers: ReadonlySet<string>,
  dismissals: ChoiceDismissals,
): ReactionView {
  const answered = mapChanged(expandPeerReplies(fold, expandedMarkers), (message) => {
    const questions = dismissals.get(message.id);
    if (!questions) return message;
    return withChanges(message, { blocks: applyLocalChoiceDismissals(message.blocks, questions) });
  });
  const drawn = filterChanged(answered, ({ blocks }) => hasVisibleMessagePresentation(blocks));
  const { visibleMessages, mentions, foldedInto } = projectBotMentions(drawn);
  return { ...projectMessageReactions(visibleMessages), mentions, foldedInto };
}
