/*
 * Loads a bot's message history through the caller's page function and groups what bots wrote each
 * other by the other bot. loadPeerHistory follows cursors from the newest page back and joins the
 * pages into one list. peerMessagesFrom flattens the peer blocks of such a list into records,
 * which peerConversations then gathers. The grouping takes its order from the list, so it has to
 * be passed oldest first.
 */
import type { ThreadMessage, ThreadMessagePage } from "#contract/messages/message.ts";
import { requestDeadline } from "../net/cancellation.ts";
import type { LoadedMessage } from "./loaded-thread.ts";
import { isPeerBlock } from "./peer-replies.ts";

/** One message between a bot and another one. */
export interface PeerMessage {
  messageId: string;
  direction: "sent" | "received";
  peerBotId: string;
  peerBotName: string;
  text: string;
  createdAt: string;
}

export interface PeerConversation {
  peerBotId: string;
  peerBotName: string;
  /** Oldest first. */
  messages: PeerMessage[];
  lastText: string;
  lastAt: string;
}

export interface PeerHistoryLoad {
  signal: AbortSignal;
  loadPage: (
    cursor: number | undefined,
    signal: AbortSignal,
  ) => Promise<Pick<ThreadMessagePage, "messages"> & { olderCursor?: number | null }>;
  pageTimeoutMs?: number;
  totalTimeoutMs?: number;
}

/** The whole history of a bot, oldest first. It is all or nothing. */
export async function loadPeerHistory(load: PeerHistoryLoad): Promise<ThreadMessage[]> {
  const { signal, loadPage, pageTimeoutMs = 15_000, totalTimeoutMs = 60_000 } = load;
  const whole = requestDeadline(totalTimeoutMs, "Request timed out", signal);
  const pages: ThreadMessage[][] = [];
  try {
    let cursor: number | undefined;
    do {
      const deadline = requestDeadline(pageTimeoutMs, "Request timed out", whole.signal);
      try {
        // One page needs the one before it.
        const page = await loadPage(cursor, deadline.signal);
        pages.unshift(page.messages);
        // Null and a missing cursor both end the loop. A cursor of 0 still asks for another page,
        // as the check is against undefined and not for truth.
        cursor = page.olderCursor ?? undefined;
      } finally {
        deadline.dispose();
      }
    } while (cursor !== undefined);
  } finally {
    whole.dispose();
  }
  return pages.flat();
}

export function peerMessagesFrom(messages: readonly LoadedMessage[]): PeerMessage[] {
  return messages.flatMap((message) =>
    message.blocks.filter(isPeerBlock).map((block) => ({
      messageId: message.id,
      ...(block.kind === "bot_message_sent"
        ? { direction: "sent" as const, peerBotId: block.toBotId, peerBotName: block.toBotName }
        : {
            direction: "received" as const,
            peerBotId: block.fromBotId,
            peerBotName: block.fromBotName,
          }),
      text: block.text,
      createdAt: message.createdAt ?? "",
    })),
  );
}

/** One for each other bot, the latest first. */
export function peerConversations(messages: readonly LoadedMessage[]): PeerConversation[] {
  const byPeer = new Map<string, PeerConversation>();
  for (const message of peerMessagesFrom(messages)) {
    const { peerBotId, peerBotName, text: lastText, createdAt: lastAt } = message;
    // The group's array is carried over and extended, while name, last text and time come from the
    // message at hand, so the last one in list order wins.
    const earlier = byPeer.get(peerBotId)?.messages ?? [];
    const conversation = { peerBotId, peerBotName, messages: earlier, lastText, lastAt };
    conversation.messages.push(message);
    byPeer.set(peerBotId, conversation);
  }
  const conversations = [...byPeer.values()];
  conversations.sort((one, other) => {
    // Times are compared as text, so they need one format that sorts by time. A message without a
    // time has "", which sorts last.
    if (one.lastAt === other.lastAt) return 0;
    return one.lastAt > other.lastAt ? -1 : 1;
  });
  return conversations;
}
