import { DEFAULT_NEW_BOT_AVATAR_SET } from "#contract/avatar-value.ts";
import { rpc } from "#client/api/rpc.ts";
import { addToSearchInbox, searchInboxSession } from "#client/stores/search-inbox.ts";
import { allowFocusPrompt, scheduleFocusPrompt } from "#features/thread/screen/focus-prompt.ts";
import { CREATION_TIMEOUT_MS, createOnce } from "../create/create-once.ts";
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

const createBot = createOnce(() => rpc("bots/list"));

interface CreateInboxBotOptions {
  refreshBots: () => Promise<unknown>;
  openChat: OpenChat;
}

/** Asks nothing: the bot gets its name and its work in its own chat. Fails when there is no bot. */
export async function createInboxBot({ refreshBots, openChat }: CreateInboxBotOptions) {
  const session = searchInboxSession();
  const { made: bot, before } = await createBot({
    create: () => rpc("bots/create", newBot, { timeoutMs: CREATION_TIMEOUT_MS }),
    isIt: ({ name }) => name === newBot.name,
  });
  refreshBots().catch(() => {});
  allowFocusPrompt(bot.id);
  addToSearchInbox({ kind: "bot", bot }, session);
  openChat({ botId: bot.id, name: bot.name, spaceId: bot.spaceId });
  void startOnboarding(bot.id, before?.length === 0);
}

async function startOnboarding(botId: string, isFirst: boolean) {
  try {
    await rpc("onboarding/start", { botId });
    scheduleFocusPrompt(botId, isFirst);
  } catch {
    // The chat is open; the bot just doesn't speak first.
  }
}
