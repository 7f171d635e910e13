/*
 * Shows a thread's messages in one of two lists and lays the button to the newest ones over them.
 * While `scroll.pinnedWindow` is set, the pinned page draws `visibleMessages` as far as
 * `scroll.pinnedNewerCursor` allows; otherwise the live list draws `liveItems`. Both lists get the
 * same props and share the `scroll` object, which supplies their refs, the live list's handlers
 * and the state that decides on the button.
 */
import { type ReactNode, useCallback } from "react";
import { ActivityIndicator, StyleSheet, View } from "react-native";
import type { ThreadListItem } from "#features/voice/voice-chats.ts";
import { useI18n } from "#i18n/t.ts";
import { HistoryPage } from "#platform/lists/history-page.tsx";
import { type ListEvents, LiveList } from "#platform/lists/live-list.tsx";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { threadWindowMessages } from "#shared/thread/thread-window.ts";
import { READABLE_COLUMN_WIDTH } from "#ui/frame/side-insets.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import type { ThreadListScroll } from "../scroll/types.ts";
import { JumpToLatestButton } from "./jump-to-latest-button.tsx";
import { useRowKeys } from "./row-keys.ts";
import type { ThreadRows } from "./use-thread-rows.tsx";

export interface ThreadMessageListProps extends ThreadRows {
  scroll: ThreadListScroll;
  /**
   * Go to the pinned page alone. The live list takes its own from `scroll.liveListHandlers`.
   */
  pinnedListHandlers: ListEvents;
  /**
   * Part of the live list's key, so a change of it mounts that list anew.
   */
  threadKey: string | undefined;
  headerClearance: { padding: number; minHeight: number };
  /** Space below the newest row, where no composer stands. */
  bottomInset: number;
  /** Oldest first. */
  visibleMessages: LoadedMessage[];
  loadEarlierControl?: ReactNode;
  /**
   * Left out of a pinned window until that reaches the newest message.
   */
  failedSendBubbles?: ReactNode;
  errorNotice?: ReactNode;
  workingFooter?: ReactNode;
  /**
   * Read in a pinned window only, where it shows a spinner as long as newer messages are still to
   * come.
   */
  loadingNewer: boolean;
  showLatest: () => void;
  /** The button that leads back to the newest messages goes with the focus. */
  focusComposer?: () => void;
}

/**
 * The lists are as wide as the screen, so that they can be scrolled beside their rows. How wide those
 * are is left to the layout: a width that came a frame after the window's would move what is read.
 */
const column = { paddingSide: 20, maxWidth: READABLE_COLUMN_WIDTH };

/** The conversation: its newest messages, or the stretch around one that the reader jumped to. */
export function ThreadMessageList(props: ThreadMessageListProps) {
  const { scroll, showLatest, threadKey, headerClearance } = props;
  // The button stays for as long as a window is pinned, even one that reaches the newest message.
  // Over the live list it depends on `state.detached`.
  const { pinnedWindow, state } = scroll;
  // The keys decide when a list starts afresh. Another jump, another thread or a change between
  // the two kinds gives a new key, so React drops the old list with its state instead of feeding
  // it unrelated rows.
  return (
    <View style={[styles.frame, { minHeight: headerClearance.minHeight }]}>
      {pinnedWindow ? (
        <PinnedMessages key={`pinned:${pinnedWindow.jump}`} {...props} />
      ) : (
        <LiveMessages key={`live:${threadKey}`} {...props} />
      )}
      {pinnedWindow || state.detached ? (
        <View style={styles.overColumn}>
          <JumpToLatestButton
            unread={state.unread}
            onPress={() => showLatest()}
            onGoneWithFocus={props.focusComposer}
          />
        </View>
      ) : null}
    </View>
  );
}

function LiveMessages(props: ThreadMessageListProps) {
  const { scroll, liveItems, renderItem } = props;
  const { t } = useI18n();
  // The list passes the bare item, while `renderItem` takes it wrapped in an object. The wrapper
  // changes only when `renderItem` does, so that other renders don't hand the list a new function.
  const renderRow = useCallback((item: ThreadListItem) => renderItem({ item }), [renderItem]);
  const { performScroll, behavior } = scroll;
  // Notices, failed messages and the footer change the height below the newest row without a
  // change of the rows. `behavior.current` is read when that layout happens, so the answer given
  // to `performScroll` fits the state of that moment.
  const keepEndInView = () => performScroll(behavior.current.onLayout());
  return (
    <LiveList
      ref={scroll.list}
      {...scroll.liveListHandlers}
      label={t("Messages")}
      items={liveItems}
      keyOf={useRowKeys(liveItems)}
      renderItem={renderRow}
      paddingTop={props.headerClearance.padding}
      paddingBottom={props.bottomInset + 16}
      {...column}
      oldestEnd={<>{props.loadEarlierControl}</>}
      newestEnd={
        <View onLayout={keepEndInView}>
          {props.errorNotice}
          {props.failedSendBubbles}
          {props.workingFooter}
        </View>
      }
    />
  );
}

function PinnedMessages(props: ThreadMessageListProps) {
  const { scroll, visibleMessages, renderMessageRow, loadingNewer } = props;
  const { mutedForeground } = useMobileTokens();
  const { t } = useI18n();
  const messages = threadWindowMessages(visibleMessages, scroll.pinnedNewerCursor);
  // Only null means that nothing newer is left. Before that, failed messages and the footer are
  // held back, since they would seem to follow a message that isn't the newest. The error notice
  // shows in both cases.
  const reachesNewest = scroll.pinnedNewerCursor === null;
  return (
    <HistoryPage
      ref={scroll.pinnedList}
      {...props.pinnedListHandlers}
      label={t("Messages")}
      items={messages}
      renderRow={(message, index, onHeight) =>
        renderMessageRow(message, {
          enableJump: true,
          index,
          onHeight,
          isFound: message.id === scroll.pinnedWindow?.messageId,
        })
      }
      paddingTop={props.headerClearance.padding}
      paddingBottom={72}
      {...column}
      oldestEnd={props.loadEarlierControl}
      newestEnd={
        <>
          {reachesNewest ? props.failedSendBubbles : null}
          {props.errorNotice}
          {reachesNewest ? props.workingFooter : null}
          {!reachesNewest && loadingNewer ? (
            <ActivityIndicator color={mutedForeground} style={styles.loading} />
          ) : null}
        </>
      }
    />
  );
}

/**
 * The button's layer spans the whole column over the list, and `box-none` lets touches beside the
 * button through to the rows beneath.
 */
const styles = StyleSheet.create({
  frame: { flex: 1 },
  overColumn: {
    position: "absolute",
    bottom: 0,
    alignSelf: "center",
    width: "100%",
    maxWidth: READABLE_COLUMN_WIDTH,
    pointerEvents: "box-none",
  },
  loading: { marginVertical: 12 },
});
