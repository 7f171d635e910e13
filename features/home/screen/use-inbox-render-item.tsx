import { memo, type ReactElement, useCallback } from "react";
import { AvatarRow } from "#features/avatars/on-screen.tsx";
import { isSameRecord, keepRecord, useKept } from "#ui/hooks/keep.ts";
import { PinnedTiles } from "../pinned/pinned-tiles.tsx";
import { BotRow } from "../rows/bot-row.tsx";
import { ChatBoundary } from "../rows/chat-boundary.tsx";
import { GroupRow } from "../rows/group-row.tsx";
import { SectionHeading } from "../rows/section-heading.tsx";
import { SpaceHeading } from "../rows/space-heading.tsx";
import type { InboxItem, InboxRenderInput } from "../types.ts";

/** Draws the entries of the home list. Another function only when something of the input changes. */
export function useInboxRenderItem(
  input: InboxRenderInput,
): (row: { item: InboxItem }) => ReactElement {
  const kept = useKept(input, keepRecord);
  return useCallback(({ item }) => <InboxRow item={item} input={kept} />, [kept]);
}

interface InboxRowProps {
  item: InboxItem;
  input: InboxRenderInput;
}

const InboxRow = memo(
  ({ item, input }: InboxRowProps) => (
    <ChatBoundary record={recordOf(item)}>
      <InboxEntry item={item} input={input} />
    </ChatBoundary>
  ),
  // All items are made anew when one chat changes.
  (last, next) => last.input === next.input && isSameRecord(last.item, next.item),
);

/** Stays the same object while the chat doesn't change, unlike the item around it. */
const recordOf = (item: InboxItem) =>
  item.type === "bot" ? item.bot : item.type === "group" ? item.group : item;

function InboxEntry({ item, input }: InboxRowProps) {
  switch (item.type) {
    case "pinned":
      return (
        <AvatarRow id="pinned">
          <PinnedTiles
            chats={item.chats}
            onOpenBot={input.openBot}
            onOpenGroup={input.openGroup}
            onLongPressBot={input.organizeBot}
            onLongPressGroup={input.organizeGroup}
            onBotAction={input.botAction}
            onGroupAction={input.groupAction}
            reorderable={input.pinnedReorderable}
            onReorder={input.reorderPinned}
            onDragChange={input.setPinnedDragging}
          />
        </AvatarRow>
      );
    case "heading":
      return item.space ? (
        <SpaceHeading
          space={item.space}
          isSelected={item.space.id === input.spaceId}
          appearance={input.appearance}
          chooseInboxSpace={input.chooseInboxSpace}
          confirmDeleteSpace={input.confirmDeleteSpace}
          spaceBusy={input.spaceBusy}
          isRecovering={input.spaceRecoveryId !== null}
        />
      ) : (
        <SectionHeading
          item={item}
          toggleCollapsed={input.toggleCollapsed}
          deleteSection={input.deleteSection}
        />
      );
    case "bot":
      return (
        <BotRow
          bot={item.bot}
          day={input.day}
          onPress={input.openBot}
          onLongPress={input.organizeBot}
        />
      );
    case "group":
      break;
  }
  return (
    <GroupRow
      group={item.group}
      day={input.day}
      onPress={input.openGroup}
      onLongPress={input.organizeGroup}
    />
  );
}
