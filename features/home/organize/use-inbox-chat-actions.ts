/*
 * Gathers the chat actions of the inbox into one memoized object. Most of them only pass the store
 * and their arguments on, but organizing a chat is worked out here: the target is looked up, set
 * in the store with the pressed point, and followed by a load. The functions read the store when
 * they are called, so new contents don't require new functions.
 */
import { useMemo } from "react";
import { showFailure } from "#client/errors/show-failure.ts";
import { noteSession } from "#client/session/note-session.ts";
import { t } from "#i18n/t.ts";
import { pressedPoint } from "#platform/input/pressed-point.ts";
import type { InboxStore } from "../inbox/inbox-store.ts";
import { loadInbox } from "../inbox/load-inbox.ts";
import { findOrganizeTarget } from "../inbox/organize-target.ts";
import type { ChatKind, InboxChatActions } from "../types.ts";
import { type ListedChat, removeSection } from "./chat-changes.ts";
import { confirmDeleteSection } from "./confirm-delete-section.ts";
import { reorderPinned } from "./reorder-pinned.ts";
import { useRowAction } from "./use-row-action.ts";

/** What rows, tiles and headings do to chats. The functions stay the same, so no row renders for them. */
export function useInboxChatActions(store: InboxStore): InboxChatActions {
  const act = useRowAction(store);
  // The object is renewed when act changes, so its stability rests on useRowAction returning the
  // same function.
  return useMemo(
    () => ({
      organizeBot: (bot) => void organize(store, "bot", bot),
      organizeGroup: (group) => void organize(store, "group", group),
      botAction: (action, bot) => act("bot", bot, action),
      groupAction: (action, group) => act("group", group, action),
      deleteSection: (section) => deleteSection(store, section),
      reorderPinned: (chat, target) => void reorderPinned(store, chat, target),
      setPinnedDragging: (isPinnedDragging) => store.change({ isPinnedDragging }),
    }),
    [store, act],
  );
}

async function organize(store: InboxStore, kind: ChatKind, chat: ListedChat) {
  // Read before the first await, since another press could come while the lookup runs.
  const anchor = pressedPoint();
  const isLatest = store.organizeLookups.begin();
  const isSameSession = noteSession();
  // Both must hold: no later lookup has begun and the session is unchanged. After two quick
  // presses on different rows, only the second may open a sheet.
  const isCurrent = () => isLatest() && isSameSession();
  const state = store.read();
  const known = { currentSpaceId: state.me?.spaceId, current: state, spaces: state.spaces };
  try {
    const organizeTarget = await findOrganizeTarget(kind, chat, known, isCurrent);
    if (!organizeTarget) return;
    store.change({ organizeTarget: { ...organizeTarget, anchor } });
    // Not awaited: the sheet opens with what the lookup found, and the load refreshes it
    // afterwards.
    void loadInbox(store);
  } catch (error) {
    // A lookup that was overtaken fails silently, because its sheet is no longer wanted.
    if (isCurrent()) showFailure(t("Could not load bots"), error);
  }
}

function deleteSection(store: InboxStore, section: { id: string; name: string }) {
  // Noted before the question is asked. The selected space may differ by the time the user
  // confirms, and the section belongs to this one.
  const spaceId = store.read().me?.spaceId;
  confirmDeleteSection(section, t, () => {
    removeSection(store, section.id, spaceId).catch((error: unknown) =>
      showFailure(t("Could not delete section"), error),
    );
  });
}
