import type { SpaceBot, SpaceGroup } from "#contract/bots/spaces.ts";
import { errorText } from "#client/errors/error-text.ts";
import { afterChatNotifyChange } from "#client/notifications/live-notifications.ts";
import { currentApiBase } from "#client/session/server.ts";
import { loadSessionToken } from "#client/session/session.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import { t } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import type { InboxStore } from "../inbox/inbox-store.ts";
import { loadInbox } from "../inbox/load-inbox.ts";
import { chatTarget } from "../inbox/row-actions.ts";
import type { ChatKind } from "../types.ts";
import { chatRpc } from "./chat-rpc.ts";

// These changes show with the server's answer. Each fails when the server refuses.

/** Only the records of the current space name their thread. */
export type ListedChat = (SpaceBot | SpaceGroup) & { threadId?: string };

export type ChatPatch =
  | { pinned: boolean }
  | { notifyOnFinish: boolean }
  | { sectionId: string | null };

export async function updateChat(
  store: InboxStore,
  kind: ChatKind,
  { id, spaceId, threadId }: ListedChat,
  patch: ChatPatch,
): Promise<void> {
  if (kind === "bot") await chatRpc(spaceId, "bots/update", { botId: id, ...patch });
  else await chatRpc(spaceId, "groups/update", { groupId: id, ...patch });
  if ("notifyOnFinish" in patch) {
    const change = { threadId, notify: patch.notifyOnFinish };
    const token = await loadSessionToken();
    await afterChatNotifyChange(currentApiBase(), token, selectedSpaceId() ?? "", change);
  }
  await loadInbox(store);
}

export async function createSection(
  store: InboxStore,
  kind: ChatKind,
  chatId: string,
  name: string,
  spaceId?: string,
): Promise<void> {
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

export const showFailure = (title: string, error: unknown): void =>
  showAlert(title, errorText(error, t("Try again.")));
