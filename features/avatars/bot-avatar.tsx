import { memo } from "react";
import type { RunStatus } from "#contract/primitives.ts";
import type { AvatarMotionMode } from "#shared/avatars/motion-mode.ts";
import type { LogoAvatarActivity } from "#shared/thread/activity.ts";
import { LegacyBotAvatar } from "./legacy/legacy-avatar.tsx";
import { OrganicMobileBotAvatar } from "./library/organic-mobile-bot-avatar.tsx";
import { isMascot } from "./logo/mascot-figure.ts";
import { VelmorixAvatar } from "./logo/velmorix-avatar.tsx";

export interface BotAvatarProps {
  /** The bot's stored avatar value: a color, a color with a shape, or a photo as a data address. */
  color: string;
  avatarSet?: string | undefined;
  /** The bot's id. What the value leaves open follows from it. */
  identity?: string | undefined;
  /** In points, 54 when not given. */
  size?: number;
  /** Of the bot's current or latest run. */
  status?: RunStatus | undefined;
  /** The bot is writing its reply at this moment. */
  composing?: boolean;
  /** The bot's notifications are silenced. */
  muted?: boolean;
  /** "static" when not given. */
  motion?: AvatarMotionMode;
  /** A tap makes an avatar of the legacy look spin, bounce or nod, while it moves anyway. */
  pokeable?: boolean;
  /** The mascot shows this in place of what the bot does right now. */
  activity?: LogoAvatarActivity | undefined;
}

/** What each look gets. */
export type AvatarLookProps = BotAvatarProps & Required<Pick<BotAvatarProps, "size" | "motion">>;

/**
 * A bot, wherever one is shown, in one of three looks: the library's soft shapes, which never move;
 * the logo's mascot, which shows what the bot does; and the legacy shapes and blobs, which look
 * around while it works.
 */
export const BotAvatar = memo(function BotAvatar({
  size = 54,
  motion = "static",
  ...rest
}: BotAvatarProps) {
  const props = { ...rest, size, motion };
  if (props.avatarSet === "library") return <OrganicMobileBotAvatar {...props} />;
  return isMascot(props.avatarSet, props.color) ? (
    <VelmorixAvatar {...props} />
  ) : (
    <LegacyBotAvatar {...props} />
  );
});
