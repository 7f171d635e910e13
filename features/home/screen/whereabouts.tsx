import { useEffect, useEffectEvent, useRef } from "react";
import { chatAddress } from "#shared/thread/thread-target.ts";
import { chatItemKey, headingItemKey } from "../inbox/inbox-items.ts";
import type { InboxStore } from "../inbox/inbox-store.ts";
import type { InboxItem, InboxSpace } from "../types.ts";
import { useChatInFront } from "./use-chat-in-front.ts";

interface WhereaboutsProps {
  store: InboxStore;
  items: readonly InboxItem[];
  spaces: readonly InboxSpace[];
  /** The selected one. */
  spaceId: string | undefined;
  seek: (key: string) => void;
}

/**
 * Lets the list show where one is, however one got there: the chat that was opened, and the space that
 * was just made. On its own, so that the list isn't drawn for each screen that opens.
 */
export function Whereabouts({ store, items, spaces, spaceId, seek }: WhereaboutsProps) {
  const { botId, groupId } = useChatInFront();
  const lastChat = useRef<string>(undefined);
  const seekChat = useEffectEvent(() => {
    const chat = chatAddress({ botId, groupId });
    const { pressedChat } = store.read();
    if (pressedChat) store.change({ pressedChat: null });
    // Whoever comes back to a chat from its computer or a picture finds the list where it was.
    const id = groupId ?? botId;
    if (!chat || id === lastChat.current) return;
    lastChat.current = id;
    if (id !== pressedChat) seek(chatItemKey(items, chat));
  });
  useEffect(() => seekChat(), [botId, groupId]);

  const known = useRef<readonly string[]>([]);
  useEffect(() => {
    const ids = spaces.map(({ id }) => id);
    const isAdded = (id: string) => ids.includes(id) && !known.current.includes(id);
    if (spaceId && known.current.length > 0 && isAdded(spaceId)) seek(headingItemKey(spaceId));
    known.current = ids;
  }, [spaces, spaceId, seek]);
  return null;
}
