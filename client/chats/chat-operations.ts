/*
 * Carries out changes to bots and groups on the server and then passes the news on inside the app.
 * Each operation awaits its call first, so a refusal throws before the inbox or a listener is
 * touched. Creations go through createOnce, which looks for the result of a failed try before it
 * makes another. Updates, archiving and restoring go through chatRpc, because the chat may belong
 * to a space that isn't selected.
 */
import type { Bot } from "#contract/bots/bot.ts";
import type { Group, RosterChatRef } from "#contract/bots/groups.ts";
import type { ProcedureInput } from "#contract/catalogue/procedures.ts";
import { rpc, type RpcOptions } from "../api/rpc.ts";
import { afterChatNotifyChange } from "../notifications/live-notifications.ts";
import { currentApiBase } from "../session/server.ts";
import { loadSessionToken } from "../session/session.ts";
import { selectedSpaceId } from "../session/space.ts";
import { notifyArchivedChatsChanged } from "../stores/archived-chats.ts";
import { notifyChatNews } from "../stores/chat-news.ts";
import {
  addToSearchInbox,
  removeFromSearchInbox,
  searchInboxSession,
} from "../stores/search-inbox.ts";
import { chatRpc } from "./chat-rpc.ts";
import { CREATION_TIMEOUT_MS, createOnce } from "./create-once.ts";

/*
 * What people do to a chat, with all that follows: the inbox, the search, the number of archived
 * chats and the notifications hear of it. Each fails when the server refuses, and then tells nobody.
 */

/** Without a space it is a chat of the selected one. */
interface ListedChat {
  id: string;
  spaceId?: string | undefined;
}

/**
 * The id is left out because updateBot spreads the changes after its own botId, where a second one
 * would win.
 */
export type BotChanges = Omit<ProcedureInput<"bots/update">, "botId">;
export type GroupChanges = Omit<ProcedureInput<"groups/update">, "groupId">;

/**
 * One for the whole module, not one per call: it remembers a failed try, and the next call has to
 * find that memory.
 */
const makeBot = createOnce(() => rpc("bots/list"));
const makeGroup = createOnce(() => rpc("groups/list"));

/** `isFirst` as far as it is known. */
export async function createBot(
  input: ProcedureInput<"bots/create">,
): Promise<{ bot: Bot; isFirst: boolean }> {
  // Taken before the first await, so it stands for the session in which the bot was asked for and
  // not for one that began meanwhile.
  const session = searchInboxSession();
  const { made: bot, before } = await makeBot({
    // The options carry the place noted when the creation began. The timeout comes after them, so
    // it applies in any case.
    create: (options) => rpc("bots/create", input, { ...options, timeoutMs: CREATION_TIMEOUT_MS }),
    isIt: ({ name }) => name === input.name,
  });
  addToSearchInbox({ kind: "bot", bot }, session);
  notifyChatNews();
  // An empty list from before gives true, a list with one bot false. If the list could not be
  // loaded, before is undefined and the answer is false as well.
  return { bot, isFirst: before?.length === 0 };
}

export async function createGroup(input: ProcedureInput<"groups/create">): Promise<Group> {
  const session = searchInboxSession();
  const { made: group } = await makeGroup({
    create: (options) =>
      rpc("groups/create", input, { ...options, timeoutMs: CREATION_TIMEOUT_MS }),
    // The order of the members counts: "a,b" doesn't match "b,a". createOnce asks this only of
    // groups that weren't in the list before the failed try.
    isIt: ({ name, members }) =>
      name === input.name && members.map(({ botId }) => botId).join() === input.botIds.join(),
  });
  addToSearchInbox({ kind: "group", group }, session);
  notifyChatNews();
  return group;
}

/** Also mutes a bot, whose notifications then go. */
export async function updateBot(
  { id: botId, spaceId }: ListedChat,
  changes: BotChanges,
  options?: RpcOptions,
): Promise<Bot> {
  const bot = await chatRpc(spaceId, "bots/update", { botId, ...changes }, options);
  // Compared with undefined because false is a real change: it mutes the bot.
  if (changes.notifyOnFinish !== undefined) {
    // The server has already made the change, so trouble with the notifications must not make the
    // update look refused.
    await tellNotifications(bot.threadId, changes.notifyOnFinish).catch(() => {});
  }
  notifyChatNews();
  return bot;
}

async function tellNotifications(threadId: string, notify: boolean) {
  const token = await loadSessionToken();
  const change = { threadId, notify };
  await afterChatNotifyChange(currentApiBase(), token, selectedSpaceId() ?? "", change);
}

export async function updateGroup(
  { id: groupId, spaceId }: ListedChat,
  changes: GroupChanges,
): Promise<Group> {
  const group = await chatRpc(spaceId, "groups/update", { groupId, ...changes });
  notifyChatNews();
  return group;
}

/** Removes all messages. */
export async function clearChat(botId: string): Promise<void> {
  await rpc("threads/clear", { botId });
  notifyChatNews();
}

export async function archiveChat(
  kind: RosterChatRef["kind"],
  { id, spaceId }: ListedChat,
): Promise<void> {
  // A refusal throws here, and the chat stays in the inbox with nobody told.
  if (kind === "bot") await chatRpc(spaceId, "bots/archive", { botId: id });
  else await chatRpc(spaceId, "groups/archive", { groupId: id });
  tellThatGone(id);
}

export async function restoreChat(
  kind: RosterChatRef["kind"],
  { id, spaceId }: ListedChat,
): Promise<void> {
  if (kind === "bot") await chatRpc(spaceId, "bots/restore", { botId: id });
  else await chatRpc(spaceId, "groups/restore", { groupId: id });
  notifyChatNews();
  notifyArchivedChatsChanged();
}

/**
 * Names no space, so the call runs in the selected one.
 */
export const restoreArchivedBot = (botId: string): Promise<void> =>
  restoreChat("bot", { id: botId });

export async function removeBot(
  botId: string,
  deleteMemories: boolean,
  options?: RpcOptions,
): Promise<void> {
  await rpc("bots/remove", { botId, deleteMemories }, options);
  tellThatGone(botId);
}

export async function removeGroup(groupId: string): Promise<void> {
  await rpc("groups/remove", { groupId });
  tellThatGone(groupId);
}

/** An archived chat can be removed as well, and is counted no more. */
function tellThatGone(id: string) {
  // The inbox comes first, so that a listener who searches on hearing the news no longer finds the
  // chat.
  removeFromSearchInbox(id);
  notifyChatNews();
  notifyArchivedChatsChanged();
}
