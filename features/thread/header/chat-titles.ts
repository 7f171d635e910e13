import { useSyncExternalStore } from "react";
import type { GroupMember } from "#contract/bots/member.ts";
import type { SpaceBot } from "#contract/bots/spaces.ts";
import { createListeners } from "#shared/state/listeners.ts";
import type { ChatSettingsRoute } from "./chat-settings-route.ts";

/** What a header shows of a bot. */
export type TitleBot = Pick<SpaceBot, "id" | "color"> &
  Partial<Pick<SpaceBot, "avatarSet" | "notifyOnFinish">>;

/** What the header shows of a chat. */
export interface ChatTitle {
  bot: TitleBot | undefined;
  /** Of the bot's run. */
  status: SpaceBot["status"] | undefined;
  /** The bot is writing its reply. */
  composing: boolean;
  name: string | undefined;
  members: readonly GroupMember[] | undefined;
  settings: ChatSettingsRoute | null;
}

const titles = new Map<string, ChatTitle>();
const { subscribe, notify } = createListeners();

/**
 * The header is drawn by the stack and not by the chat's screen, which therefore leaves its title
 * here, under the key of its route. Returns what takes it away again, unless a newer one has come.
 */
export function publishChatTitle(routeKey: string, title: ChatTitle): () => void {
  titles.set(routeKey, title);
  notify();
  return () => {
    if (titles.get(routeKey) !== title) return;
    titles.delete(routeKey);
    notify();
  };
}

export function useChatTitle(routeKey: string): ChatTitle | undefined {
  const read = () => titles.get(routeKey);
  return useSyncExternalStore(subscribe, read, read);
}
