import { type ReactElement, useCallback, useMemo } from "react";
import { groupVoiceChats, type ThreadListItem } from "#features/voice/voice-chats.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { MessageBoundary } from "../message-row/message-boundary.tsx";
import { MessageRow } from "../message-row/message-row.tsx";
import { messageRowModel, type RowOptions } from "./row-model.ts";
import { type ThreadRowsInput, useRowThread } from "./use-row-thread.ts";
import { VoiceChatRow } from "./voice-chat-row.tsx";

export interface ThreadRows {
  /** Newest first. */
  liveItems: ThreadListItem[];
  /** Another one whenever something changes that rows show besides their own messages. */
  renderMessageRow: (message: LoadedMessage, options?: RowOptions) => ReactElement;
  renderItem: (row: { item: ThreadListItem }) => ReactElement;
}

/** While a reply grows, nothing of this changes but the item of that reply. */
export function useThreadRows(input: ThreadRowsInput): ThreadRows {
  const { visibleMessages } = input.transcript.reactionView;
  const liveItems = useMemo(() => groupVoiceChats(visibleMessages).toReversed(), [visibleMessages]);
  const newest = liveItems.find((item) => item.kind === "message");
  const thread = useRowThread(input, newest?.message.id);
  const renderMessageRow = useCallback(
    (message: LoadedMessage, options?: RowOptions) => (
      <MessageRow key={message.id} {...messageRowModel(thread, message, options)} />
    ),
    [thread],
  );
  const renderItem = useCallback(
    ({ item }: { item: ThreadListItem }) =>
      // Without a key: the list decides which rows stay the same.
      item.kind === "message" ? (
        <MessageRow {...messageRowModel(thread, item.message)} />
      ) : (
        <MessageBoundary record={item}>
          <VoiceChatRow chat={item} thread={thread} />
        </MessageBoundary>
      ),
    [thread],
  );
  return { liveItems, renderMessageRow, renderItem };
}
