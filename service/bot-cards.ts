import type { MessageBlock } from "#contract/messages/blocks.ts";
import { mapChanged } from "#shared/thread/keep-identity.ts";
import { type Context, type Service, threadFor } from "./context.ts";
import type { Thread } from "./threads.ts";

/** The bot's own thread and those of its groups. Fails for a bot of another space. */
export function threadsOfBot(service: Service, context: Context, botId: string) {
  const { chats } = service;
  const groups = chats.inSpace(context.space.id).groups.map(chats.threadOf);
  const own = threadFor(service, context, { botId });
  return [own, ...groups.filter(({ botIds }) => botIds.includes(botId))];
}

/** Changes blocks in the messages of a bot, for all who watch. Returns the threads with a change. */
export function reviseCards(
  service: Service,
  context: Context,
  botId: string,
  change: (block: MessageBlock) => MessageBlock,
): Thread[] {
  return threadsOfBot(service, context, botId).filter((thread) => {
    let hasChanged = false;
    for (const message of service.threads.messagesOf(thread.id)) {
      const blocks = message.botId === botId ? mapChanged(message.blocks, change) : message.blocks;
      if (blocks === message.blocks) continue;
      service.threads.revise(thread, message, blocks);
      hasChanged = true;
    }
    return hasChanged;
  });
}
