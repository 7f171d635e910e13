import { memo } from "react";
import { StyleSheet, View } from "react-native";
import { BackgroundTaskCard } from "#features/messages/cards/work/background-task-card.tsx";
import type { VoiceChatItem } from "#features/voice/voice-chats.ts";
import { voiceChatHoldsMessage } from "#shared/thread/transcript.ts";
import type { RowThread } from "./use-row-thread.ts";
import { TimeSeparator } from "../message-row/time-separator.tsx";
import { UnreadDivider } from "../message-row/unread-divider.tsx";
import { VoiceChatCard } from "./voice-chat-card.tsx";

export interface VoiceChatRowProps {
  chat: VoiceChatItem;
  thread: RowThread;
}

/** A call in the list of messages, and below it the work that it has set off. */
export const VoiceChatRow = memo(function VoiceChatRow({ chat, thread }: VoiceChatRowProps) {
  const [first] = chat.messages;
  const separator = first !== undefined && thread.separators.has(first.id);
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
