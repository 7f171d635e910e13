import { useMemo, useRef, useState } from "react";
import { FlatList, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import {
  AvatarViewportScope,
  createAvatarViewport,
  useScreenFocused,
} from "#features/avatars/on-screen.tsx";
import { useI18n } from "#i18n/t.ts";
import { rowSteps } from "#platform/lists/row-steps.ts";
import { useResolvedAppearance, useThemedStyles } from "#ui/theme/appearance.ts";
import { pinnedReorderable } from "../organize/reorder-pinned.ts";
import { useInboxChatActions } from "../organize/use-inbox-chat-actions.ts";
import { useUnreadJumpPills } from "../pills/use-unread-jump-pills.tsx";
import { InboxListFooter } from "../views/inbox-footer.tsx";
import {
  inboxHasNoChats,
  inboxItemKey,
  inboxNeedsCreateHint,
  inboxSignal,
} from "../views/inbox-items.ts";
import { useInboxRenderItem } from "../views/use-inbox-render-item.tsx";
import { createHomeStyles } from "../views/styles.ts";
import type { ColumnInsets, InboxItem, InboxRenderInput, InboxSpace } from "../views/types.ts";
import { useArchivedCount } from "./use-archived-count.ts";
import { inboxListItems } from "./inbox-contents.ts";
import { useInboxDay } from "./use-inbox-day.ts";
import { EmptyInbox, InboxNotices } from "./inbox-notices.tsx";
import { type InboxStore, useInboxValue } from "./inbox-store.ts";
import { refreshInbox } from "./load-inbox.ts";
import { refreshActivity } from "./refresh-activity.ts";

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
  const [{ viewport, onViewableItemsChanged }] = useState(createListViewport);
  const archivedCount = useArchivedCount(spaces, spaceId, isFocused);
  const items = useMemo(
    () => inboxListItems(spaces, collapsed, spaceId, t),
    [spaces, collapsed, spaceId, t],
  );
  const isErrorOnly = hasFailed && inboxHasNoChats(items);
  const renderItem = useInboxRenderItem({
    ...actions,
    ...useInboxChatActions(store),
    pinnedReorderable: useInboxValue(store, pinnedReorderable),
    appearance: useResolvedAppearance(),
    spaceId,
    day: useInboxDay(isFocused),
    spaceBusy: useInboxValue(store, (state) => state.spaceBusy),
    spaceRecoveryId: useInboxValue(store, (state) => state.spaceRecoveryId),
  });

  const isPinnedDragging = useInboxValue(store, (state) => state.isPinnedDragging);
  const listRef = useRef<FlatList<InboxItem>>(null);
  const { listProps, overlay } = useUnreadJumpPills({
    signals: useMemo(() => items.map(inboxSignal), [items]),
    keys: useMemo(() => items.map(inboxItemKey), [items]),
    listRef,
    topInset: 0,
    bottomInset: useSafeAreaInsets().bottom,
  });

  function refresh() {
    void refreshInbox(store);
    void refreshActivity(store);
  }

  return (
    <AvatarViewportScope viewport={viewport}>
      <View style={styles.listArea}>
        <FlatList
          ref={listRef}
          {...listProps}
          scrollEnabled={!isPinnedDragging}
          style={styles.listArea}
          contentContainerStyle={[styles.list, { paddingLeft: left, paddingRight: right }]}
          data={isErrorOnly ? [] : items}
          keyExtractor={inboxItemKey}
          renderItem={renderItem}
          initialNumToRender={12}
          {...rowSteps}
          refreshing={isRefreshing}
          onRefresh={refresh}
          viewabilityConfig={anyPart}
          onViewableItemsChanged={onViewableItemsChanged}
          ListHeaderComponent={
            <InboxNotices
              store={store}
              isErrorOnly={isErrorOnly}
              chooseInboxSpace={actions.chooseInboxSpace}
            />
          }
          ListEmptyComponent={<EmptyInbox store={store} />}
          ListFooterComponent={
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

const anyPart = { itemVisiblePercentThreshold: 1 };

/** A list takes no other listener once it is there. */
function createListViewport() {
  const viewport = createAvatarViewport();
  return {
    viewport,
    onViewableItemsChanged: ({ viewableItems }: { viewableItems: readonly { key: string }[] }) =>
      viewport.update(viewableItems.map(({ key }) => key)),
  };
}
