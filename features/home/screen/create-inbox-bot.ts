import { createBot } from "#client/chats/chat-operations.ts";
import { chatRpc } from "#client/chats/chat-rpc.ts";
import { DEFAULT_NEW_BOT_AVATAR_SET } from "#contract/avatar-value.ts";
import type { Bot } from "#contract/bots/bot.ts";
import { allowFocusPrompt, scheduleFocusPrompt } from "#features/thread/screen/focus-prompt.ts";

const newBot = {
  name: "New Bot",
  title: "",
  description: "",
  instructions: "",
  notifyOnFinish: true,
  avatarSet: DEFAULT_NEW_BOT_AVATAR_SET,
  computerMode: "team",
} as const;

interface CreateInboxBotOptions {
  /** For a list of bots that doesn't follow the chats by itself, as the inbox does. */
  refreshBots?: () => unknown;
  openChat: (route: "/thread", params: { botId: string; name: string; spaceId: string }) => void;
}

/** Asks nothing: the bot gets its name and its work in its own chat. Fails when there is no bot. */
export async function createInboxBot({ refreshBots, openChat }: CreateInboxBotOptions) {
  const { bot, isFirst } = await createBot(newBot);
  void Promise.resolve(refreshBots?.()).catch(() => {}); // the bot is there all the same
  allowFocusPrompt(bot.id);
  openChat("/thread", { botId: bot.id, name: bot.name, spaceId: bot.spaceId });
  void startOnboarding(bot, isFirst);
}

async function startOnboarding({ id: botId, spaceId }: Bot, isFirst: boolean) {
  try {
    await chatRpc(spaceId, "onboarding/start", { botId });
    scheduleFocusPrompt(botId, isFirst);
  } catch {
    // The chat is open; the bot just doesn't speak first.
  }
}
