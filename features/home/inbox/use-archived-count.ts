import { useEffect, useState } from "react";
import {
  archivedChatCounts,
  loadAllArchivedChats,
  onArchivedChatsChanged,
} from "#client/stores/archived-chats.ts";
import { atRest } from "#platform/runtime/at-rest.ts";
import { isRetryableError } from "#shared/net/failures.ts";
import { createRefreshCoalescer } from "#shared/net/refresh-coalescer.ts";
import { useForegroundPoll } from "#ui/hooks/use-foreground-poll.ts";
import { type InboxStore, useInboxValue } from "./inbox-store.ts";
import { INBOX_POLL_INTERVAL_MS } from "./inbox-upkeep.ts";

/** One archived chat changes the list as well, and is counted once. */
const JOINED_WITHIN_MS = 100;

/**
 * How many chats are archived, counted again whenever the inbox comes to the front or lists more or
 * fewer chats: one may have been archived on another device.
 */
export function useArchivedCount(store: InboxStore, isFocused: boolean): number {
  const [{ bots, groups }, setCounts] = useState({ bots: 0, groups: 0 });
  const [isToRetry, setToRetry] = useState(false);
  const [counting] = useState(() =>
    createRefreshCoalescer(
      async () => {
        const chats = await loadAllArchivedChats(undefined, store.read().spaces);
        setCounts((last) => archivedChatCounts(last, chats));
        setToRetry("error" in chats && isRetryableError(chats.error));
      },
      () => atRest(JOINED_WITHIN_MS),
    ),
  );
  // Not as the list shows them, which hides a chat before the server has archived it.
  const listed = useInboxValue(store, ({ me, spaces }) =>
    me ? spaces.reduce((sum, space) => sum + space.bots.length + space.groups.length, 0) : null,
  );
  const isReady = isFocused && listed !== null;

  useEffect(() => {
    if (isReady) void counting.invalidate();
  }, [counting, isReady, listed]);
  useEffect(
    () => (isReady ? onArchivedChatsChanged(() => void counting.invalidate()) : undefined),
    [counting, isReady],
  );
  useForegroundPoll(counting.invalidate, INBOX_POLL_INTERVAL_MS, isReady && isToRetry);
  return bots + groups;
}
