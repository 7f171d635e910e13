import { getSearchInbox } from "#client/stores/search-inbox.ts";
import type { KnownBot } from "#features/messages/types.ts";

/**
 * Until a chat has its own list of bots, the home screen's does: else its messages would change their
 * colors, and be drawn once more, right after the chat has opened.
 */
export function knownBots(own: KnownBot[], chatId: string | undefined): KnownBot[] {
  if (own.length > 0) return own;
  const space = getSearchInbox().find(({ bots, groups }) =>
    [...bots, ...groups].some(({ id }) => id === chatId),
  );
  return space?.bots ?? own;
}
