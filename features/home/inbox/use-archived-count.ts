import { useEffect, useRef, useState } from "react";
import {
  archivedChatCounts,
  loadAllArchivedChats,
  onArchivedChatsChanged,
} from "#client/stores/archived-chats.ts";
import type { InboxSpace } from "../types.ts";

/**
 * How many chats are archived, counted again whenever the inbox comes to the front or lists more or
 * fewer chats: one may have been archived on another device.
 */
export function useArchivedCount(
  spaces: readonly InboxSpace[],
  spaceId: string | undefined,
  isFocused: boolean,
): number {
  const listed = spaces.reduce((sum, { bots, groups }) => sum + bots.length + groups.length, 0);
  const none = { spaceId, bots: 0, groups: 0 };
  const [last, setLast] = useState(none);
  const requests = useRef(0);

  useEffect(() => {
    if (!isFocused || spaceId === undefined) return undefined;
    async function count() {
      requests.current += 1;
      const own = requests.current;
      const chats = await loadAllArchivedChats();
      if (requests.current !== own) return;
      setLast((before) => {
        const known = before.spaceId === spaceId ? before : { bots: 0, groups: 0 };
        return { spaceId, ...archivedChatCounts(known, chats) };
      });
    }
    void count();
    return onArchivedChatsChanged(() => void count());
  }, [spaceId, isFocused, listed]);

  const { bots, groups } = last.spaceId === spaceId ? last : none;
  return bots + groups;
}
