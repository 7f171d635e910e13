import { type ReactNode, useEffect, useMemo } from "react";
import { View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { syncInboxAppBadge, unreadChatCount } from "#client/notifications/app-badge.ts";
import { setSearchInbox } from "#client/stores/search-inbox.ts";
import { useScreenFocused } from "#features/avatars/on-screen.tsx";
import { useI18n } from "#i18n/t.ts";
import { accountDisplay } from "#shared/text/display-names.ts";
import { useCallCardTop, useCallRoom } from "#ui/frame/call-room.ts";
import { readableGutters } from "#ui/frame/side-insets.ts";
import { useValueBehind } from "#ui/hooks/use-value-behind.ts";
import { useSplitView } from "#ui/split/split-view.ts";
import { useThemedStyles } from "#ui/theme/appearance.ts";
import { shownSpaces, withPendingChanges } from "../inbox/inbox-contents.ts";
import { type InboxStore, useInboxValue } from "../inbox/inbox-store.ts";
import { toggleActivityMode } from "../inbox/refresh-activity.ts";
import type { OnSelectSpace } from "../inbox/space-operations.ts";
import { LaterOrganizeSheet } from "../organize/later-organize-sheet.tsx";
import { CompactRowsContext, SelectedChatContext } from "../rows/row-contexts.ts";
import { createHomeStyles } from "../styles.ts";
import type { InboxSpace } from "../types.ts";
import { InboxHeader } from "./inbox-header.tsx";
import { InboxList } from "./inbox-list.tsx";
import { useChatInFront } from "./use-chat-in-front.ts";
import { useInboxActions } from "./use-inbox-actions.ts";

const COMPACT_BELOW = 360;
/** Below the buttons of the header, where the card of a call begins. */
const HEADER_AIR = 10;

interface InboxScreenProps {
  store: InboxStore;
  isEmbedded: boolean;
  onSelectSpace: OnSelectSpace | undefined;
  collapsed: ReadonlySet<string>;
  toggleCollapsed: (sectionKey: string) => void;
}

export function InboxScreen(props: InboxScreenProps) {
  const { store, isEmbedded, onSelectSpace, collapsed, toggleCollapsed } = props;
  const { t } = useI18n();
  const styles = useThemedStyles(createHomeStyles);
  const { width, columnInsets } = useColumn(isEmbedded);
  const { runCreateAction, ...actions } = useInboxActions(store, isEmbedded, onSelectSpace);
  const activityMode = useInboxValue(store, (state) => state.activityMode);
  const me = useInboxValue(store, (state) => state.me);
  const spaces = useShownSpaces(store);
  usePublishSearchInbox(spaces, me !== null);

  const callRoom = useCallRoom(useCallCardTop() + HEADER_AIR);

  const list = (
    <InboxList {...{ store, spaces, collapsed, toggleCollapsed, columnInsets, ...actions }} />
  );
  return (
    // On its own it is the page's main part.
    <View
      {...(isEmbedded && { role: "navigation", "aria-label": t("Chats") })}
      style={styles.screen}
    >
      <LauncherBadge store={store} spaces={spaces} />
      <InboxHeader
        initials={useInitials(store)}
        activityMode={activityMode}
        toggleActivityMode={() => toggleActivityMode(store)}
        runCreateAction={runCreateAction}
        isCreating={useInboxValue(store, (state) => state.isCreatingBot)}
        columnInsets={columnInsets}
      />
      {isEmbedded ? null : <View style={{ height: callRoom }} />}
      <CompactRowsContext value={isEmbedded && width < COMPACT_BELOW}>
        {isEmbedded ? <BesideOpenChat>{list}</BesideOpenChat> : list}
      </CompactRowsContext>
      <OpenOrganizeSheet store={store} spaces={spaces} />
    </View>
  );
}

/** Those who gave no name have the letter of their address, which only the server's answer brings. */
function useInitials(store: InboxStore): string {
  const { t } = useI18n();
  const me = useInboxValue(store, (state) => state.me);
  const isAnswered = useInboxValue(store, ({ loaded, failure }) => Boolean(loaded ?? failure));
  const fallback = me && isAnswered ? t("You") : "";
  return accountDisplay(me ?? {}, fallback).initial ?? (isAnswered ? "?" : "");
}

function useColumn(isEmbedded: boolean) {
  const { inboxWidth, windowWidth } = useSplitView();
  const { left, right } = useSafeAreaInsets();
  const width = isEmbedded ? inboxWidth : windowWidth;
  const columnInsets = readableGutters(width, { left, right: isEmbedded ? 0 : right });
  return { width, columnInsets };
}

function useShownSpaces(store: InboxStore): InboxSpace[] {
  const { t } = useI18n();
  const me = useInboxValue(store, (state) => state.me);
  const spaces = useInboxValue(store, (state) => state.spaces);
  const bots = useInboxValue(store, (state) => state.bots);
  const groups = useInboxValue(store, (state) => state.groups);
  const botSections = useInboxValue(store, (state) => state.botSections);
  const unreadOverrides = useInboxValue(store, (state) => state.unreadOverrides);
  const archiving = useInboxValue(store, (state) => state.archiving);
  const shown = useMemo(() => {
    const loaded = shownSpaces({ me, spaces, bots, groups, botSections }, t);
    return withPendingChanges(loaded, { unreadOverrides, archiving });
  }, [me, spaces, bots, groups, botSections, unreadOverrides, archiving, t]);
  // News come when the chat in front of the list has most to draw.
  return useValueBehind(shown, useScreenFocused());
}

function usePublishSearchInbox(spaces: InboxSpace[], enabled: boolean) {
  useEffect(() => {
    if (enabled) setSearchInbox(spaces);
  }, [spaces, enabled]);
}

function OpenOrganizeSheet(props: { store: InboxStore; spaces: readonly InboxSpace[] }) {
  const target = useInboxValue(props.store, (state) => state.organizeTarget);
  return target && <LaterOrganizeSheet key={target.id} target={target} {...props} />;
}

/** On its own, since it has to look after each load, and the screen needn't. */
function LauncherBadge({ store, spaces }: { store: InboxStore; spaces: readonly InboxSpace[] }) {
  const loaded = useInboxValue(store, (state) => state.loaded);
  const count = unreadChatCount(spaces);
  useEffect(() => {
    if (loaded) void syncInboxAppBadge(count, loaded.badgeGeneration);
  }, [loaded, count]);
  return null;
}

/** Marks the row of the chat that is open at the side. */
function BesideOpenChat({ children }: { children: ReactNode }) {
  const { botId, groupId } = useChatInFront();
  return <SelectedChatContext value={groupId ?? botId ?? null}>{children}</SelectedChatContext>;
}
