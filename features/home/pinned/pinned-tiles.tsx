/*
 * Lays the pinned chats out as a grid of tiles and lets the first few be reordered. The grid
 * measures its own width and the height of the first tile, and from these works out which place
 * lies under a dragged tile. A drag runs from lift through moves to drop and settle; its state
 * here serves to highlight the target, while the drop computes its place afresh. The order itself
 * belongs to the owner, who hears of a change through `onReorder`.
 */
import { useState } from "react";
import { View } from "react-native";
import type { SpaceBot, SpaceGroup } from "#contract/bots/spaces.ts";
import { deviceLocale } from "#platform/device/locale.ts";
import { useThemedStyles } from "#ui/theme/appearance.ts";
import { ChatBoundary } from "../rows/chat-boundary.tsx";
import { createHomeStyles } from "../styles.ts";
import type { InboxChat, InboxRowAction } from "../types.ts";
import { isPinnedLongPress, PINNED_COLUMNS, pinnedDropIndex } from "./pinned-drop.ts";
import { type PinnedMove, PinnedTile } from "./pinned-tile.tsx";

const AVATAR_SIZE = 84;
const GRID_PADDING = 8;
const TILE_PADDING = 4;

export interface PinnedTilesProps {
  /** Those of the selected space first. */
  chats: readonly InboxChat[];
  onOpenBot: (bot: SpaceBot) => void;
  onOpenGroup: (group: SpaceGroup) => void;
  onLongPressBot?: ((bot: SpaceBot) => void) | undefined;
  onLongPressGroup?: ((group: SpaceGroup) => void) | undefined;
  onBotAction?: ((action: InboxRowAction, bot: SpaceBot) => void) | undefined;
  onGroupAction?: ((action: InboxRowAction, group: SpaceGroup) => void) | undefined;
  /** So many of the first tiles can be moved, among themselves. */
  reorderable?: number | undefined;
  /**
   * Gets the chats and not their indexes: the one that moved and the one whose place it takes.
   */
  onReorder?: ((chat: InboxChat, target: InboxChat) => void) | undefined;
  onDragChange?: ((isDragging: boolean) => void) | undefined;
}

export function PinnedTiles(props: PinnedTilesProps) {
  const { chats, reorderable = 0, onReorder, onDragChange } = props;
  const styles = useThemedStyles(createHomeStyles);
  const [width, setWidth] = useState(0);
  // Taken from the first tile and assumed for all of them. While it or the width is still 0, a
  // drop resolves to the tile's own place.
  const [tileHeight, setTileHeight] = useState(0);
  const [drag, setDrag] = useState<{ from: number; over: number }>();

  // Without `onReorder` the count is 0, so no tile is movable and none offers a move.
  const count = onReorder ? Math.min(reorderable, chats.length) : 0;
  // For a width of 260 this is 244 / 3, about 81.3. Less the tile's padding of 8 and rounded down,
  // the avatar gets 73; from a wide enough grid it gets its full 84.
  const tileWidth = (width - 2 * GRID_PADDING) / PINNED_COLUMNS;
  const avatarSize =
    width > 0 ? Math.min(AVATAR_SIZE, Math.floor(tileWidth - 2 * TILE_PADDING)) : AVATAR_SIZE;

  const placeBelow = (index: number, translationX: number, translationY: number) =>
    pinnedDropIndex({
      index,
      translationX,
      translationY,
      tileWidth,
      tileHeight,
      count,
      rtl: deviceLocale.isRightToLeft(),
    });

  // Does nothing if either index has no chat or the tile is dropped where it was.
  function reorder(from: number, to: number) {
    const chat = chats[from];
    const target = chats[to];
    if (chat && target && from !== to) onReorder?.(chat, target);
  }

  // The key includes the kind, so a bot and a group with equal ids don't clash.
  const tile = (chat: InboxChat, index: number) => {
    const { open, organize, act } = chatActions(chat, props);
    const record = chat.kind === "bot" ? chat.bot : chat.group;
    return (
      <ChatBoundary key={`${chat.kind}-${record.id}`} record={record} isTile>
        <PinnedTile
          chat={chat}
          avatarSize={avatarSize}
          movable={index < count}
          moves={movesOf(index, count)}
          dropTarget={drag !== undefined && drag.over === index && drag.from !== index}
          onMeasure={index === 0 ? setTileHeight : undefined}
          onOpen={open}
          onOrganize={organize}
          onAction={act}
          onMove={(move) => reorder(index, move === "moveUp" ? index - 1 : index + 1)}
          onLift={() => {
            // Starting with `over` at the tile's own index means that no tile is marked as a
            // target yet.
            setDrag({ from: index, over: index });
            onDragChange?.(true);
          }}
          onDragTo={(x, y) => {
            const over = placeBelow(index, x, y);
            // Sets state when the place changes, and so spares a render for each small movement of
            // the finger.
            if (drag?.over !== over) setDrag({ from: index, over });
          }}
          onDrop={(x, y) => {
            // A tile lifted and let go within 12 of its start opens the menu, in place of the long
            // press that a movable tile lacks.
            if (isPinnedLongPress(x, y)) organize?.();
            else reorder(index, placeBelow(index, x, y));
          }}
          onSettle={() => {
            setDrag(undefined);
            onDragChange?.(false);
          }}
        />
      </ChatBoundary>
    );
  };

  return (
    <View
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={styles.pinnedTiles}
    >
      {chats.map(tile)}
    </View>
  );
}

/**
 * With a count of 3, index 0 can move down, 1 both ways, 2 up, and 3 or beyond not at all.
 */
const movesOf = (index: number, count: number): PinnedMove[] =>
  index < count
    ? [
        ...(index > 0 ? ["moveUp" as const] : []),
        ...(index < count - 1 ? ["moveDown" as const] : []),
      ]
    : [];

/**
 * Binds the chat to the handlers of its kind. An optional handler that is absent stays undefined
 * instead of becoming an empty function, because the tile decides by that what to offer.
 */
function chatActions(chat: InboxChat, props: PinnedTilesProps) {
  if (chat.kind === "bot") {
    const { bot } = chat;
    const { onOpenBot, onLongPressBot, onBotAction } = props;
    return {
      open: () => onOpenBot(bot),
      organize: onLongPressBot && (() => onLongPressBot(bot)),
      act: onBotAction && ((action: InboxRowAction) => onBotAction(action, bot)),
    };
  }
  const { group } = chat;
  const { onOpenGroup, onLongPressGroup, onGroupAction } = props;
  return {
    open: () => onOpenGroup(group),
    organize: onLongPressGroup && (() => onLongPressGroup(group)),
    act: onGroupAction && ((action: InboxRowAction) => onGroupAction(action, group)),
  };
}
