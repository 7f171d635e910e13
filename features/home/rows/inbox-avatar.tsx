import type { SpaceBot } from "#contract/bots/spaces.ts";
import { BotAvatar } from "#features/avatars/bot-avatar.tsx";
import { runStatusOf } from "#shared/runs/run-status.ts";
import { botColors } from "#ui/theme/bot-palette.ts";

/** Of a bot that has none. */
export const FALLBACK_COLOR = botColors[3];

interface InboxAvatarProps {
  bot: Pick<SpaceBot, "id" | "color" | "avatarSet" | "status" | "notifyOnFinish">;
  size: number;
}

/** A bot with what it does right now. */
export const InboxAvatar = ({ bot, size }: InboxAvatarProps) => (
  <BotAvatar
    color={bot.color || FALLBACK_COLOR}
    avatarSet={bot.avatarSet}
    identity={bot.id}
    size={size}
    status={runStatusOf(bot.status)}
    muted={!bot.notifyOnFinish}
    motion="lazy"
  />
);
