import { memo } from "react";
import { StyleSheet, View } from "react-native";
import { SpecialMessageCard } from "#features/messages/cards/special-message-card.tsx";
import type { VoiceChatItem } from "#features/voice/voice-chats.ts";
import { voiceChatHoldsMessage } from "#shared/thread/transcript.ts";
import type { RowThread } from "./use-row-thread.ts";
import { TimeSeparator } from "./time-separator.tsx";
import { UnreadDivider } from "./unread-divider.tsx";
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
          <SpecialMessageCard
            special={block}
            actionProps={noActions}
            bots={thread.mentionBots}
            members={thread.members}
            onOpenBot={thread.rowActions.openBot}
            backgroundTasks={thread.backgroundTasks}
            onJump={thread.rowActions.jump}
          />
        </View>
      ))}
    </View>
  );
});

/** A call has no message menu. */
const noActions = {};

const styles = StyleSheet.create({
  row: { width: "100%", marginTop: 12 },
  task: { marginTop: 8 },
});
