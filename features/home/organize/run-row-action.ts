/*
 * Carries out the read, pin and archive actions of a row and turns refusals into alerts. Marking
 * and archiving show at once: an unread override or an archiving key covers the chat while the
 * call runs. After success the lists in the store are changed too, and only then is the cover
 * removed, since the old state would otherwise reappear for a moment. Pinning has no cover and
 * shows with the load inside updateChat.
 */
import { captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc } from "#client/api/rpc.ts";
import { archiveChat } from "#client/chats/chat-operations.ts";
import { showFailure } from "#client/errors/show-failure.ts";
import { dismissThreadNotifications } from "#client/notifications/thread-notifications.ts";
import { noteSession } from "#client/session/note-session.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import { t } from "#i18n/t.ts";
import { askForLoad } from "../inbox/ask-for-load.ts";
import type { InboxContents, InboxStore } from "../inbox/inbox-store.ts";
import { loadInbox } from "../inbox/load-inbox.ts";
import {
  applyUnreadOverrides,
  chatTarget,
  unreadOverrideKey,
  withoutArchiving,
} from "../inbox/row-actions.ts";
import type { ChatKind, InboxRowAction } from "../types.ts";
import { type ListedChat, updateChat } from "./chat-changes.ts";

/** Never fails: an alert tells of a refusal. */
export async function runRowAction(
  store: InboxStore,
  kind: ChatKind,
  chat: ListedChat,
  action: InboxRowAction,
  onArchived = () => {},
): Promise<void> {
  if (action === "archive") await archive(store, kind, chat, onArchived);
  else if (action === "read" || action === "unread") await mark(store, kind, chat, action);
  else {
    await updateChat(store, kind, chat, { pinned: action === "pin" }).catch((error: unknown) =>
      showFailure(t("Could not update chat"), error),
    );
  }
}

async function mark(store: InboxStore, kind: ChatKind, chat: ListedChat, as: "read" | "unread") {
  const key = unreadOverrideKey(kind, chat.id);
  const target = chatTarget(kind, chat.id);
  // Fixed at the time of the press, because the request may leave after another space was
  // selected. An empty spaceId falls back to the selected space just as a missing one does.
  const spaceId = chat.spaceId || selectedSpaceId();
  const isSameSession = noteSession({ server: false });
  const wanted = as === "unread";

  // The map is copied, not changed in place, so the state that others have already read stays as
  // it was.
  store.change({ unreadOverrides: new Map(store.read().unreadOverrides).set(key, wanted) });
  if (as === "read") {
    // A bot's notifications are dismissed by thread where its record names one, else by the chat
    // itself. A failure here is dropped, as it must not disturb the mark.
    const { threadId } = chat;
    dismissThreadNotifications(kind === "bot" && threadId ? { threadId } : target).catch(() => {});
  }

  // Takes the value as an argument instead of reading wanted, so the lists are given exactly what
  // this call told the server.
  async function send(unread: boolean) {
    const requestContext = await captureApiRequestContext(spaceId);
    // Capturing the context takes time, so the session is checked after it, right before the
    // request. A mark from an ended session is dropped without an alert.
    if (!isSameSession()) return;
    await rpc(unread ? "threads/markUnread" : "threads/markRead", target, { requestContext });
    // The load below may be skipped or overtaken, and the override goes after it in any case.
    const sent = new Map([[key, unread]]);
    changeChats(store, (each, chats) => applyUnreadOverrides(each, chats, sent));
    await loadInbox(store);
  }

  // Reads the overrides afresh and removes one key, so marks made on other chats in the meantime
  // survive.
  function dropOverride() {
    const unreadOverrides = new Map(store.read().unreadOverrides);
    unreadOverrides.delete(key);
    store.change({ unreadOverrides });
  }

  try {
    // Marks of the same chat share a key. Pressing read, unread, read in quick succession has to
    // end as read, whichever answers come in between.
    await store.readMarks.send(key, wanted, send, dropOverride);
  } catch (error) {
    if (isSameSession()) showFailure(t("Could not update chat"), error);
  }
}

async function archive(
  store: InboxStore,
  kind: ChatKind,
  chat: ListedChat,
  onArchived: () => void,
) {
  const key = unreadOverrideKey(kind, chat.id);
  // Filters the current set and not an earlier copy, so other chats that are being archived stay
  // hidden. Calling it twice does no harm, which happens after a failure.
  const stopHiding = () =>
    store.change({
      archiving: new Set([...store.read().archiving].filter((each) => each !== key)),
    });

  store.change({ archiving: new Set(store.read().archiving).add(key) });
  try {
    await archiveChat(kind, chat);
    // Takes the chat out of the lists themselves, so it stays away once the key is dropped, even
    // if the load brought nothing new.
    changeChats(store, (each, chats) => withoutArchiving(each, chats, new Set([key])));
    onArchived();
  } catch (error) {
    // Brings the row back before the alert appears, without waiting for the load.
    stopHiding();
    showFailure(kind === "bot" ? t("Could not archive bot") : t("Could not update chat"), error);
  }
  await askForLoad(store);
  stopHiding();
}

type ChangeChats = <Chat extends ListedChat>(kind: ChatKind, chats: Chat[]) => Chat[];

/** A chat of the current space is held twice: in its own lists and among the spaces. */
function changeChats(store: InboxStore, change: ChangeChats) {
  const changed = ({ bots, groups }: Pick<InboxContents, "bots" | "groups">) => ({
    bots: change("bot", bots),
    groups: change("group", groups),
  });
  // The current lists and the spaces go into one change, so no reader finds the two copies of a
  // chat in disagreement.
  const state = store.read();
  const spaces = state.spaces.map((space) => ({ ...space, ...changed(space) }));
  store.change({ ...changed(state), spaces });
}
