/*
 * Turns the bot's part of a chat's title into the props of the shared avatar. Avatar and
 * placeholder have the same size, so the name beside them doesn't move once the bot is known.
 */
import { StyleSheet, View } from "react-native";
import { BotAvatar } from "#features/avatars/bot-avatar.tsx";
import { runStatusOf } from "#shared/runs/run-status.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import type { ChatTitle } from "./chat-titles.ts";

export const CHAT_TITLE_AVATAR_SIZE = 28;

/** Before anything is known of the bot, a quiet circle keeps its place. */
export function ChatTitleAvatar({
  bot,
  status,
  composing,
}: Pick<ChatTitle, "bot" | "status" | "composing">) {
  const { secondary } = useMobileTokens();
  if (!bot) return <View aria-hidden style={[styles.circle, { backgroundColor: secondary }]} />;
  // `notifyOnFinish` may be missing, so only an explicit `false` counts as muted.
  return (
    <BotAvatar
      size={CHAT_TITLE_AVATAR_SIZE}
      color={bot.color}
      avatarSet={bot.avatarSet}
      identity={bot.id}
      status={runStatusOf(status)}
      composing={composing}
      muted={bot.notifyOnFinish === false}
    />
  );
}

const styles = StyleSheet.create({
  circle: {
    width: CHAT_TITLE_AVATAR_SIZE,
    height: CHAT_TITLE_AVATAR_SIZE,
    borderRadius: CHAT_TITLE_AVATAR_SIZE / 2,
  },
});
