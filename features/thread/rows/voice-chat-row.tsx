/*
 * Lays out one call as an item of the message list. From top to bottom come the time separator,
 * the unread divider, the card, the messages with something to act on or look at, and the
 * background tasks. The looks of the whole call are decided here from the shared RowThread, while
 * messageRowModel supplies the single messages below the card.
 */
import { memo } from "react";
import { StyleSheet, View } from "react-native";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import { BackgroundTaskCard } from "#features/messages/cards/work/background-task-card.tsx";
import type { VoiceChatItem } from "#features/voice/voice-chats.ts";
import { knownKind } from "#shared/thread/known-kinds.ts";
import { voiceChatHoldsMessage } from "#shared/thread/transcript.ts";
import { MessageRow } from "../message-row/message-row.tsx";
import { TimeSeparator } from "../message-row/time-separator.tsx";
import { UnreadDivider } from "../message-row/unread-divider.tsx";
import { messageRowModel } from "./row-model.ts";
import type { RowThread } from "./use-row-thread.ts";
import { VoiceChatCard } from "./voice-chat-card.tsx";

export interface VoiceChatRowProps {
  chat: VoiceChatItem;
  /**
   * memo compares this by identity, so a new RowThread draws every call again.
   */
  thread: RowThread;
}

/** The card's transcript has only words. What is to be answered or looked at would be out of reach. */
function standsBelow(block: MessageBlock): boolean {
  // A kind that is not known falls back to an empty object, which makes its purpose "news" and
  // keeps it out of the rows below.
  const { drawn, purpose = "news" } = knownKind(block) ?? {};
  return drawn === "below" || (purpose !== "news" && block.kind !== "text");
}

/** A call in the list of messages, and below it what the bot has asked, sent and set off. */
export const VoiceChatRow = memo(function VoiceChatRow({ chat, thread }: VoiceChatRowProps) {
  const [first] = chat.messages;
  // Separators are looked up by message id, and the call takes the one of its first message. A
  // call without messages gets none.
  const separator = first !== undefined && thread.separators.has(first.id);
  // One message can hold several tasks, so the key joins the message id with the position of the
  // block, as in "m:0" and "m:2".
  const tasks = chat.messages.flatMap(({ id, blocks }) =>
    blocks.flatMap((block, index) =>
      block.kind === "background_task" ? [{ key: `${id}:${index}`, block }] : [],
    ),
  );
  return (
    <View style={styles.row}>
      {separator ? <TimeSeparator createdAt={first.createdAt} /> : null}
      {voiceChatHoldsMessage(chat, thread.dividerId) ? (
        <UnreadDivider afterSeparator={separator} />
      ) : null}
      <VoiceChatCard group={chat} />
      {chat.messages
        .filter(({ blocks }) => blocks.some(standsBelow))
        .map((message) => {
          const row = messageRowModel(thread, message);
          // Both are switched off because the separator and divider for the whole call already
          // stand above the card. Left on, they could appear a second time in its midst.
          return <MessageRow key={message.id} {...row} separator={false} unreadDivider={false} />;
        })}
      {tasks.map(({ key, block }) => (
        <View key={key} style={styles.task}>
          <BackgroundTaskCard
            block={block}
            view={thread.backgroundTasks.get(block.runId)}
            onJump={thread.rowActions.jump}
          />
        </View>
      ))}
    </View>
  );
});

const styles = StyleSheet.create({
  row: { width: "100%", marginTop: 12 },
  task: { maxWidth: "90%", marginTop: 8 },
});
