/*
 * Feeds the organize modal from the inbox and turns its callbacks into changes on the server. Chat
 * and sections are looked up in the given spaces on each render, and the target's own copies fill
 * in where the spaces lack them. Section changes carry the target's space, which need not be the
 * current one. A pinned chat also gets quick actions where accessibility actions aren't available,
 * and closing clears the target in the store.
 */
import { type Translate, useI18n } from "#i18n/t.ts";
import { hasAccessibilityActions } from "#platform/input/use-accessibility-services.ts";
import type { GlyphName } from "#ui/controls/symbol.tsx";
import { pinnedInboxChats } from "../inbox/inbox-items.ts";
import type { InboxStore } from "../inbox/inbox-store.ts";
import { chatIn, type OrganizeTarget } from "../inbox/organize-target.ts";
import { INBOX_ROW_ACTIONS, inboxRowActions } from "../inbox/row-actions.ts";
import type { InboxChat, InboxRowAction, InboxSpace } from "../types.ts";
import { BotOrganizeModal, type QuickAction } from "./bot-organize-modal.tsx";
import { createSection, removeSection, renameSection, updateChat } from "./chat-changes.ts";
import { chatRef, pinnedReorderable, reorderPinned } from "./reorder-pinned.ts";
import { type RowAction, useRowAction } from "./use-row-action.ts";

interface OrganizeSheetProps {
  store: InboxStore;
  target: OrganizeTarget;
  /** As the inbox shows them, so that a load refreshes the open sheet. */
  spaces: readonly InboxSpace[];
}

/** Connects the sheet of one chat with the inbox. */
export function OrganizeSheet({ store, target, spaces }: OrganizeSheetProps) {
  const { t } = useI18n();
  const act = useRowAction(store);
  const { kind, id, spaceId } = target;
  const space = spaces.find((each) => each.id === spaceId);
  // The listed chat wins because it is the fresher one. A chat that was found by a lookup may be
  // in none of the spaces, and then the target's copy keeps the sheet filled.
  const chat = chatIn(space, kind, id) ?? target.chat;
  const needsTileActions = chat.pinned && !hasAccessibilityActions;

  function close() {
    // A change can outlast its sheet, and mustn't close the next one.
    if (store.read().organizeTarget !== target) return;
    // Ends a lookup that is still under way as well, so that it doesn't open a sheet after this
    // one was closed.
    store.organizeLookups.cancel();
    store.change({ organizeTarget: null });
  }

  return (
    <BotOrganizeModal
      bot={chat}
      sections={space?.botSections ?? target.sections}
      quickActions={needsTileActions ? tileActions(store, act, { ...target, chat }, space, t) : []}
      anchor={target.anchor}
      onClose={close}
      onUpdate={(patch) => updateChat(store, kind, chat, patch)}
      onCreateSection={(name) => createSection(store, kind, id, name, spaceId)}
      onRenameSection={(sectionId, name) => renameSection(store, sectionId, name, spaceId)}
      onDeleteSection={(sectionId) => removeSection(store, sectionId, spaceId)}
    />
  );
}

/** What a phone offers as the accessibility actions of a pinned tile. */
function tileActions(
  store: InboxStore,
  run: RowAction,
  { kind, id, chat }: OrganizeTarget,
  space: InboxSpace | undefined,
  t: Translate,
): QuickAction[] {
  const state = store.read();
  // reorderPinned works on the store's own lists, which are those of the current space. For a chat
  // of another space, or when no tile can be moved, the tiles stay empty and both moves are left
  // out.
  const isMovable = space?.id === state.me?.spaceId && pinnedReorderable(state) > 0;
  const tiles = space && isMovable ? pinnedInboxChats(space) : [];
  // The index is -1 when the chat isn't among the tiles. tiles[index + 1] would then be the first
  // tile, a false neighbour, which is why move checks tile as well as neighbour.
  const index = tiles.map(chatRef).findIndex((ref) => ref.kind === kind && ref.id === id);
  const tile = tiles[index];

  const act = (action: InboxRowAction, icon: GlyphName) => ({
    label: t(INBOX_ROW_ACTIONS[action].label),
    icon,
    onPress: () => run(kind, chat, action),
  });
  // Gives a list to spread, so an impossible move adds no entry at all. For the first of three
  // tiles, tiles[-1] is undefined and only "Move down" appears, with tiles[1] as its neighbour.
  const move = (label: string, icon: GlyphName, neighbour: InboxChat | undefined) =>
    tile && neighbour
      ? [{ label, icon, onPress: () => void reorderPinned(store, tile, neighbour) }]
      : [];

  return [
    act(inboxRowActions(chat).leading, chat.unread ? "mail-open-outline" : "mail-unread-outline"),
    act("archive", "archive-outline"),
    ...move(t("Move up"), "arrow-up-outline", tiles[index - 1]),
    ...move(t("Move down"), "arrow-down-outline", tiles[index + 1]),
  ];
}
