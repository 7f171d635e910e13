/*
 * Turns a bot into the texts and the avatar of a conversation row. What the row shows in separate
 * places is also joined into one spoken label. The callbacks get the bot itself, so a list can
 * hand the same function to its rows and the memo can skip those whose props are unchanged.
 */
import { memo } from "react";
import type { SpaceBot } from "#contract/bots/spaces.ts";
import { AvatarRow } from "#features/avatars/on-screen.tsx";
import { useI18n } from "#i18n/t.ts";
import { isRunWorking } from "#shared/runs/run-status.ts";
import { INBOX_ROW } from "../styles.ts";
import { ConversationRow } from "./conversation-row.tsx";
import { InboxAvatar } from "./inbox-avatar.tsx";
import { botTag, formatThreadTime, previewSnippet } from "./row-texts.ts";

export const ROW_PREVIEW_WORDS = 40;

export interface BotRowProps {
  bot: SpaceBot;
  /** The local midnight that began today. */
  day: number;
  onPress: (bot: SpaceBot) => void;
  onLongPress?: ((bot: SpaceBot) => void) | undefined;
}

export const BotRow = memo(function BotRow({ bot, day, onPress, onLongPress }: BotRowProps) {
  const { locale, t } = useI18n();
  // Falls back from the message to the title and then to a fixed text. A preview of spaces beside
  // the title "Chef" shows "Chef".
  const preview =
    previewSnippet(bot.preview, ROW_PREVIEW_WORDS, t) || bot.title.trim() || t("No messages yet");
  const time = bot.updatedAt ? formatThreadTime(bot.updatedAt, day, locale) : "";
  const tag = botTag(bot.title, bot.name);
  // The label is read in place of the row's content, so a state that is only drawn, such as the
  // unread dot, has to be named here. Parts that are false or empty are filtered out before
  // joining.
  const spoken = [
    bot.name,
    tag,
    isRunWorking(bot.status) && t("Working…"),
    !bot.notifyOnFinish && t("notifications silenced"),
    bot.unread && t("unread"),
    time,
    preview,
  ];
  return (
    <ConversationRow
      chatId={bot.id}
      title={bot.name}
      preview={preview}
      time={time}
      tag={tag}
      unread={bot.unread}
      onPress={() => onPress(bot)}
      onLongPress={onLongPress && (() => onLongPress(bot))}
      accessibilityLabel={spoken.filter(Boolean).join(", ")}
      accessibilityHint={onLongPress && t("Long press to pin, move, or silence notifications")}
      avatar={
        <AvatarRow id={bot.id}>
          <InboxAvatar bot={bot} size={INBOX_ROW.avatarSize} />
        </AvatarRow>
      }
    />
  );
});
