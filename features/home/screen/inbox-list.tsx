/*
 * Turns the spaces and the collapsed sections into one flat list of items and renders it with
 * notices above and a footer below. The items are the common source: row keys, unread signals and
 * the visible range all go by their positions, so these arrays must keep the same order and
 * length. The pills that jump to unread chats report the visible range, which also decides which
 * avatars count as on screen. Loading, failure and drag state come from the shared inbox store.
 */
import { useEffect, useMemo, useRef, useState } from "react";
import { View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import {
  AvatarViewportScope,
  createAvatarViewport,
  useScreenFocused,
} from "#features/avatars/on-screen.tsx";
import { useI18n } from "#i18n/t.ts";
import { focusOn } from "#platform/input/focus-on.ts";
import { LongList, type LongListHandle } from "#platform/lists/long-list.tsx";
import { useResolvedAppearance, useThemedStyles } from "#ui/theme/appearance.ts";
import { inboxListItems } from "../inbox/inbox-contents.ts";
import {
  inboxHasNoChats,
  inboxItemKey,
  inboxNeedsCreateHint,
  inboxSignal,
  signallingChatId,
} from "../inbox/inbox-items.ts";
import { type InboxStore, useInboxValue } from "../inbox/inbox-store.ts";
import { refreshInbox } from "../inbox/load-inbox.ts";
import { refreshActivity } from "../inbox/refresh-activity.ts";
import { useArchivedCount } from "../inbox/use-archived-count.ts";
import { useInboxDay } from "../inbox/use-inbox-day.ts";
import { pinnedReorderable } from "../organize/reorder-pinned.ts";
import { useInboxChatActions } from "../organize/use-inbox-chat-actions.ts";
import type { JumpTracker } from "../pills/jump-tracker.ts";
import { useUnreadJumpPills } from "../pills/use-unread-jump-pills.tsx";
import { chatElementId } from "../rows/row-contexts.ts";
import { createHomeStyles } from "../styles.ts";
import type { ColumnInsets, InboxRenderInput, InboxSpace } from "../types.ts";
import { InboxListFooter } from "./inbox-footer.tsx";
import { EmptyInbox, InboxNotice, InboxNotices } from "./inbox-notices.tsx";
import { useInboxRenderItem } from "./use-inbox-render-item.tsx";
import { Whereabouts } from "./whereabouts.tsx";

interface InboxListProps extends Pick<
  InboxRenderInput,
  "openBot" | "openGroup" | "chooseInboxSpace" | "confirmDeleteSpace" | "toggleCollapsed"
> {
  store: InboxStore;
  spaces: readonly InboxSpace[];
  collapsed: ReadonlySet<string>;
  columnInsets: ColumnInsets;
}

export function InboxList({
  store,
  spaces,
  collapsed,
  columnInsets: { left, right },
  ...actions
}: InboxListProps) {
  const { t } = useI18n();
  const styles = useThemedStyles(createHomeStyles);
  const isFocused = useScreenFocused();
  const spaceId = useInboxValue(store, ({ me }) => me?.spaceId);
  const hasFailed = useInboxValue(store, ({ failure }) => failure !== null);
  const isRefreshing = useInboxValue(store, (state) => state.isRefreshing);
  const archivedCount = useArchivedCount(store, isFocused);
  // Memoized because keys and signals are derived from this array, and a new one on each render
  // would make the avatar effect subscribe afresh.
  const items = useMemo(
    () => inboxListItems(spaces, collapsed, spaceId, t),
    [spaces, collapsed, spaceId, t],
  );
  // A failure with chats still on view leaves them in place. With none, the list gets no items at
  // all and the notices are told that the error stands alone, which also suppresses the hint to
  // create a bot.
  const isErrorOnly = hasFailed && inboxHasNoChats(items);
  // The callbacks from the props and those of the chat actions are merged, and a chat action of
  // the same name would win.
  const renderItem = useInboxRenderItem({
    ...actions,
    ...useInboxChatActions(store),
    pinnedReorderable: useInboxValue(store, pinnedReorderable),
    appearance: useResolvedAppearance(),
    spaceId,
    day: useInboxDay(),
    spaceBusy: useInboxValue(store, (state) => state.spaceBusy),
    spaceRecoveryId: useInboxValue(store, (state) => state.spaceRecoveryId),
  });

  // Scrolling is switched off during a drag, so that the list doesn't move under the dragged row.
  const isPinnedDragging = useInboxValue(store, (state) => state.isPinnedDragging);
  const listRef = useRef<LongListHandle>(null);
  const keys = useMemo(() => items.map(inboxItemKey), [items]);
  const { listProps, overlay, range, seek } = useUnreadJumpPills({
    signals: useMemo(() => items.map(inboxSignal), [items]),
    keys,
    listRef,
    topInset: 0,
    bottomInset: useSafeAreaInsets().bottom,
    onJump: focusOnChat,
  });
  const viewport = useAvatarViewport(range, keys);

  /** The pill that led there goes. */
  function focusOnChat(index: number) {
    // The index may have no item any more, and an item may have no signalling chat; either way the
    // focus stays where it is.
    const chatId = items[index] && signallingChatId(items[index]);
    if (chatId) focusOn(chatElementId(chatId));
  }

  // Both run side by side and nothing waits for them here. The list's spinner follows isRefreshing
  // in the store, not these promises.
  function refresh() {
    void refreshInbox(store);
    void refreshActivity(store);
  }

  // The pills are hidden while refreshing and when there are no chats, though their hook keeps
  // running.
  return (
    <AvatarViewportScope viewport={viewport}>
      <Whereabouts store={store} items={items} spaces={spaces} spaceId={spaceId} seek={seek} />
      <View style={{ paddingLeft: left, paddingRight: right }}>
        <InboxNotice store={store} />
      </View>
      <View style={styles.listArea}>
        <LongList
          ref={listRef}
          {...listProps}
          scrollEnabled={!isPinnedDragging}
          style={styles.listArea}
          contentContainerStyle={[styles.list, { paddingLeft: left, paddingRight: right }]}
          items={isErrorOnly ? [] : items}
          keyOf={inboxItemKey}
          renderItem={renderItem}
          refreshing={isRefreshing}
          onRefresh={refresh}
          header={
            <InboxNotices
              store={store}
              isErrorOnly={isErrorOnly}
              chooseInboxSpace={actions.chooseInboxSpace}
            />
          }
          empty={<EmptyInbox store={store} />}
          footer={
            <InboxListFooter
              createHint={!isErrorOnly && inboxNeedsCreateHint(items)}
              archivedCount={archivedCount}
            />
          }
        />
        {isRefreshing || inboxHasNoChats(items) ? null : overlay}
      </View>
    </AvatarViewportScope>
  );
}

/** A row counts as visible with half of it, but its avatar moves as soon as any part can be seen. */
function useAvatarViewport({ read, subscribe }: JumpTracker["range"], keys: readonly string[]) {
  // Created once, so the scope keeps the same viewport while its contents change.
  const [viewport] = useState(createAvatarViewport);
  useEffect(() => {
    function update() {
      const range = read();
      // Takes one row more at either end, as slice leaves out its end index. Rows 3 to 7 give
      // slice(2, 9), the keys 2 to 8. From row 0, the lower bound stops at 0, since -1 would count
      // from the end of the array.
      if (range) viewport.update(keys.slice(Math.max(0, range.first - 1), range.last + 2));
    }
    // Runs once right away, because new keys can change what is visible without any scrolling.
    update();
    // What subscribe returns becomes the effect's cleanup, so the old listener goes before one
    // with new keys comes.
    return subscribe(update);
  }, [viewport, read, subscribe, keys]);
  return viewport;
}
