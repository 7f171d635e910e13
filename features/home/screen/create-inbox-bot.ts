import { rpc } from "#client/api/rpc.ts";
import { createBot } from "#client/chats/chat-operations.ts";
import { DEFAULT_NEW_BOT_AVATAR_SET } from "#contract/avatar-value.ts";
import { allowFocusPrompt, scheduleFocusPrompt } from "#features/thread/screen/focus-prompt.ts";
import type { OpenChat } from "./use-open-chat.ts";

const newBot = {
  name: "New Bot",
  title: "",
  description: "",
  instructions: "",
  notifyOnFinish: true,
  avatarSet: DEFAULT_NEW_BOT_AVATAR_SET,
  computerMode: "team",
} as const;

/** Asks nothing: the bot gets its name and its work in its own chat. Fails when there is no bot. */
export async function createInboxBot({ openChat }: { openChat: OpenChat }) {
  const { bot, isFirst } = await createBot(newBot);
  allowFocusPrompt(bot.id);
  openChat({ botId: bot.id, name: bot.name, spaceId: bot.spaceId });
  void startOnboarding(bot.id, isFirst);
}

async function startOnboarding(botId: string, isFirst: boolean) {
  try {
    await rpc("onboarding/start", { botId });
    scheduleFocusPrompt(botId, isFirst);
  } catch {
    // The chat is open; the bot just doesn't speak first.
  }
}
