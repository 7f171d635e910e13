/*
 * Sends changes of chats and sections to the server and then refreshes the inbox. Nothing is
 * written to the store beforehand, so a refusal rejects before the refresh and leaves the caller
 * to report it. A chat's patch goes through the shared chat operations and asks for a load, while
 * the section functions call their procedure for the given space and load directly.
 */
import { updateBot, updateGroup } from "#client/chats/chat-operations.ts";
import { chatRpc } from "#client/chats/chat-rpc.ts";
import type { SpaceBot, SpaceGroup } from "#contract/bots/spaces.ts";
import { askForLoad, hurryLoad } from "../inbox/ask-for-load.ts";
import type { InboxStore } from "../inbox/inbox-store.ts";
import { loadInbox } from "../inbox/load-inbox.ts";
import { chatTarget } from "../inbox/row-actions.ts";
import type { ChatKind } from "../types.ts";

// These changes show with the server's answer. Each fails when the server refuses.

/** Only the records of the current space name their thread. */
export type ListedChat = (SpaceBot | SpaceGroup) & { threadId?: string };

export type ChatPatch =
  | { pinned: boolean }
  | { notifyOnFinish: boolean }
  | { sectionId: string | null };

/**
 * A notifyOnFinish patch for a group sends nothing and doesn't fail, but the load still follows.
 */
export async function updateChat(
  store: InboxStore,
  kind: ChatKind,
  chat: ListedChat,
  patch: ChatPatch,
): Promise<void> {
  if (kind === "bot") await updateBot(chat, patch);
  else if (!("notifyOnFinish" in patch)) await updateGroup(chat, patch); // only bots can be muted
  hurryLoad(store); // the server has just answered
  await askForLoad(store);
}

export async function createSection(
  store: InboxStore,
  kind: ChatKind,
  chatId: string,
  name: string,
  spaceId?: string,
): Promise<void> {
  // The chat travels in the same call as the name, so no separate updateChat follows for it.
  await chatRpc(spaceId, "botSections/create", { ...chatTarget(kind, chatId), name });
  await loadInbox(store);
}

export async function renameSection(
  store: InboxStore,
  sectionId: string,
  name: string,
  spaceId?: string,
): Promise<void> {
  await chatRpc(spaceId, "botSections/update", { sectionId, name });
  await loadInbox(store);
}

export async function removeSection(
  store: InboxStore,
  sectionId: string,
  spaceId?: string,
): Promise<void> {
  await chatRpc(spaceId, "botSections/remove", { sectionId });
  await loadInbox(store);
}
