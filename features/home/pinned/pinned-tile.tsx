/*
 * Renders one pinned chat as a tile with avatar and name, inside a slot that may let it be
 * dragged. The slot tells the tile whether it is lifted and whether a press is really the end of a
 * drag. What can be done by dragging or through the menu is also offered as accessibility actions,
 * so that a screen reader needs neither gesture.
 */
import { Pressable, Text } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { contextMenu } from "#platform/input/context-menu.ts";
import { useThemedStyles } from "#ui/theme/appearance.ts";
import { INBOX_ROW_ACTIONS, inboxRowActionList } from "../inbox/row-actions.ts";
import { GroupAvatar } from "../rows/group-avatar.tsx";
import { InboxAvatar } from "../rows/inbox-avatar.tsx";
import { chatElementId, openChatState, useIsOpenChat } from "../rows/row-contexts.ts";
import { createHomeStyles } from "../styles.ts";
import type { InboxChat, InboxRowAction } from "../types.ts";
import { PinnedSlot } from "./later-pinned-slot.tsx";
import type { PinnedLiftHandlers } from "./use-pinned-lift.ts";

export type PinnedMove = "moveUp" | "moveDown";

/**
 * Keys for `t`, translated when the actions are built.
 */
const moveLabels: Record<PinnedMove, string> = { moveUp: "Move up", moveDown: "Move down" };

/**
 * The lift handlers are part of the props, so the whole props object is passed to the slot as its
 * `handlers`.
 */
export interface PinnedTileProps extends PinnedLiftHandlers {
  chat: InboxChat;
  avatarSize: number;
  movable: boolean;
  /**
   * Empty for a tile that can't be moved, which then offers no moves.
   */
  moves: readonly PinnedMove[];
  /** The dragged tile would take this one's place. */
  dropTarget: boolean;
  onMeasure?: ((height: number) => void) | undefined;
  onOpen: () => void;
  /**
   * Without it the tile has neither a long press nor a context menu.
   */
  onOrganize?: (() => void) | undefined;
  onAction?: ((action: InboxRowAction) => void) | undefined;
  onMove: (move: PinnedMove) => void;
}

/**
 * A movable tile gives up its own long press, but keeps the context menu. Its owner then has to
 * treat a lift that hardly moves as the long press.
 */
export function PinnedTile(props: PinnedTileProps) {
  const { chat, avatarSize, movable, dropTarget, onMeasure, onOpen, onOrganize } = props;
  const { t } = useI18n();
  const styles = useThemedStyles(createHomeStyles);
  const { id, name, unread } = chat.kind === "bot" ? chat.bot : chat.group;
  const isOpen = useIsOpenChat(id);
  return (
    <PinnedSlot
      movable={movable}
      handlers={props}
      onLayout={onMeasure && (({ nativeEvent }) => onMeasure(nativeEvent.layout.height))}
    >
      {(isLifted, endsDrag) => (
        <Pressable
          id={chatElementId(id)}
          accessibilityRole="button"
          accessibilityLabel={unread ? `${name}, ${t("unread")}` : name}
          {...openChatState(isOpen)}
          {...tileActions(props, t)}
          onPress={() => {
            // Asked at the moment of the press, as the end of a drag would otherwise open the chat
            // that was just moved.
            if (!endsDrag()) onOpen();
          }}
          // The long press of a tile that can be moved is the beginning of a drag.
          onLongPress={movable ? undefined : onOrganize}
          {...(onOrganize && contextMenu(onOrganize))}
          style={({ pressed }) => [
            styles.pinnedTile,
            (isOpen || dropTarget) && styles.rowSelected,
            isLifted && styles.pinnedLifted,
            pressed && !isLifted && styles.rowPressed,
          ]}
        >
          {chat.kind === "bot" ? (
            <InboxAvatar bot={chat.bot} size={avatarSize} />
          ) : (
            <GroupAvatar members={chat.group.members} size={avatarSize} />
          )}
          <Text numberOfLines={1} style={[styles.pinnedName, unread && styles.pinnedUnread]}>
            {name}
          </Text>
        </Pressable>
      )}
    </PinnedSlot>
  );
}

/** What a screen reader offers for the tile, besides opening it. */
function tileActions(
  { chat, moves, onAction, onMove }: PinnedTileProps,
  t: (text: string) => string,
) {
  // Without a handler no row actions are offered, and the lookup below finds none either.
  const actions = onAction ? inboxRowActionList(chat.kind === "bot" ? chat.bot : chat.group) : [];
  return {
    accessibilityActions: [
      ...actions.map((name) => ({ name, label: t(INBOX_ROW_ACTIONS[name].label) })),
      ...moves.map((name) => ({ name, label: t(moveLabels[name]) })),
    ],
    // Both lists arrive here under plain names, so the names must differ between them: one that
    // stood in both would run both handlers.
    onAccessibilityAction({ nativeEvent }: { nativeEvent: { actionName: string } }) {
      const action = actions.find((name) => name === nativeEvent.actionName);
      if (action) onAction?.(action);
      const move = moves.find((name) => name === nativeEvent.actionName);
      if (move) onMove(move);
    },
  };
}
