import { useEffect } from "react";
import { onArchivedChatsChanged } from "#client/stores/archived-chats.ts";
import { useLatest } from "#ui/hooks/use-latest.ts";

/**
 * Loads again when a chat is archived, restored or deleted, perhaps in the inbox beside. A moment
 * later: whoever did it here changes the list at once, which drops a load that is under way.
 */
export function useArchiveChanges(reload: () => Promise<void>): void {
  const latest = useLatest(reload);
  useEffect(() => onArchivedChatsChanged(() => void setTimeout(() => void latest()())), [latest]);
}
