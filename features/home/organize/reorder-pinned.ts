import { chatRpc } from "#client/chats/chat-rpc.ts";
import { showFailure } from "#client/errors/show-failure.ts";
import type { RosterChatRef } from "#contract/bots/groups.ts";
import { t } from "#i18n/t.ts";
import { arrangeRosterChats } from "#shared/roster/arrange.ts";
import type { InboxState, InboxStore } from "../inbox/inbox-store.ts";
import { loadInbox } from "../inbox/load-inbox.ts";
import { withoutArchiving } from "../inbox/row-actions.ts";
import type { InboxChat } from "../types.ts";

/** How many of the first pinned tiles can be moved. An older server gives its chats no position. */
export function pinnedReorderable({ bots, groups, archiving }: InboxState): number {
  if ([...bots, ...groups].some(({ position }) => position === undefined)) return 0;
  return [
    ...withoutArchiving("bot", bots, archiving),
    ...withoutArchiving("group", groups, archiving),
  ].filter(({ pinned }) => pinned).length;
}

export const chatRef = (chat: InboxChat): RosterChatRef => ({
  kind: chat.kind,
  id: chat.kind === "bot" ? chat.bot.id : chat.group.id,
});

/** Shows the new order at once. The load after the last reorder takes back what was refused. */
export async function reorderPinned(
  store: InboxStore,
  chat: InboxChat,
  target: InboxChat,
): Promise<void> {
  const { bots, groups, me, pendingReorders } = store.read();
  const arranged = arrangeRosterChats(bots, groups, {
    chat: chatRef(chat),
    target: chatRef(target),
  });
  if (!arranged) return;
  const { chats, ...lists } = arranged;
  store.loads.cancel();
  store.change({ ...lists, isLoading: false, pendingReorders: pendingReorders + 1 });
  try {
    // Another space may be selected by the time that a queued call leaves.
    await store.queueReorder(() => chatRpc(me?.spaceId, "botSections/reorderChats", { chats }));
  } catch (error) {
    showFailure(t("Could not update chat"), error);
  }
  store.change({ pendingReorders: store.read().pendingReorders - 1 });
  await loadInbox(store);
}
