/*
 * Turns a group into a conversation row, much as is done for a bot, with the same limit on preview
 * words. There is no tag and no working state here, and the avatar is made of the members.
 */
import { memo } from "react";
import type { SpaceGroup } from "#contract/bots/spaces.ts";
import { useI18n } from "#i18n/t.ts";
import { INBOX_ROW } from "../styles.ts";
import { ROW_PREVIEW_WORDS } from "./bot-row.tsx";
import { ConversationRow } from "./conversation-row.tsx";
import { GroupAvatar } from "./group-avatar.tsx";
import { formatThreadTime, previewSnippet } from "./row-texts.ts";

export interface GroupRowProps {
  group: SpaceGroup;
  /** The local midnight that began today. */
  day: number;
  onPress: (group: SpaceGroup) => void;
  onLongPress?: ((group: SpaceGroup) => void) | undefined;
}

export const GroupRow = memo(function GroupRow({
  group,
  day,
  onPress,
  onLongPress,
}: GroupRowProps) {
  const { locale, t } = useI18n();
  // A group without a message shows who is in it, such as "Ada, Max". Without members too, the
  // preview stays empty.
  const preview =
    previewSnippet(group.preview, ROW_PREVIEW_WORDS, t) ||
    group.members.map(({ name }) => name).join(", ");
  const time = group.updatedAt ? formatThreadTime(group.updatedAt, day, locale) : "";
  // Holds what the row shows, in the order in which it is read. Empty parts are dropped, so no
  // stray commas are spoken.
  const spoken = [group.name, group.unread && t("unread"), time, preview];
  return (
    <ConversationRow
      chatId={group.id}
      title={group.name}
      preview={preview}
      time={time}
      unread={group.unread}
      onPress={() => onPress(group)}
      onLongPress={onLongPress && (() => onLongPress(group))}
      accessibilityLabel={spoken.filter(Boolean).join(", ")}
      accessibilityHint={onLongPress && t("Long press to pin or move to a section")}
      avatar={<GroupAvatar members={group.members} size={INBOX_ROW.avatarSize} />}
    />
  );
});
