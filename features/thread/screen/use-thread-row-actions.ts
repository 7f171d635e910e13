/*
 * Maps what a person does on a message row to the hook or route that carries it out. Replies,
 * reactions and answers go to send, jumps to sync, and layout to scroll, while images, computers
 * and peer chats open as routes of their own. Everything passes through `useLatestRowActions`.
 */
import { openChat } from "#ui/frame/open-chat.ts";
import { openInOwnSpace } from "#ui/frame/open-in-own-space.ts";
import { useLatestRowActions } from "../rows/use-latest-row-actions.ts";
import type { ThreadRowActions } from "../types.ts";
import type { ThreadContent } from "./use-thread-content.ts";
import type { ThreadControls } from "./use-thread-controls.ts";
import type { ThreadPlace } from "./use-thread-place.ts";

/** What the rows of the thread can do. */
export function useThreadRowActions(
  { botId, groupId }: ThreadPlace,
  { read, transcript, title }: ThreadContent,
  { scroll, sync, send, voice }: ThreadControls,
  { select, previewMarkdown }: Pick<ThreadRowActions, "select" | "previewMarkdown">,
): ThreadRowActions {
  const { composerRef, setReplyTarget, setReplyQuote } = send;
  const { foldedInto } = transcript.reactionView;
  // The group wins if both ids are set, so the image route gets exactly one kind of chat.
  const chat = groupId ? { groupId } : { botId };
  return useLatestRowActions({
    reply(message) {
      setReplyTarget(message);
      // A quote picked earlier would otherwise stay attached to the new reply.
      setReplyQuote(null);
      composerRef.current?.focus();
    },
    quote: send.setQuoteTarget,
    select,
    speak: voice.speak,
    react: send.react,
    answer: send.answer,
    markUnread: read.markUnreadFrom,
    openBot: (id, name) => openChat({ botId: id, name }),
    openComputer: (id, name) =>
      openInOwnSpace({ pathname: "/computer", params: { botId: id, name } }),
    previewMarkdown,
    // `chat` is spread last, so its id replaces one of the same name in the target.
    previewImage: (target) =>
      openInOwnSpace({ pathname: "/image", params: { ...target, ...chat } }),
    jump(id) {
      // A message folded into another is reached through that one: if "m5" is folded into "m3",
      // the jump goes to "m3".
      const messageId = foldedInto.get(id) ?? id;
      sync.applyMessageJump({ botId, groupId, messageId }).catch(() => {}); // the reader stays here
    },
    dismissChoice: transcript.dismissChoice,
    togglePeerReplies: transcript.togglePeerReplies,
    openPeerChat(peer) {
      // The route needs a bot as its owner, so nothing happens in a group.
      if (!botId) return;
      openInOwnSpace({ pathname: "/peer-chat", params: { botId, botName: title, ...peer } });
    },
    layout: scroll.layoutJumpRow,
    helperToggle: scroll.helperToggle,
  });
}
