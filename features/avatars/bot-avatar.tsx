import type { RunStatus } from "#contract/primitives.ts";
import type { AvatarMotionMode } from "#shared/avatars/motion-mode.ts";
import type { LogoAvatarActivity } from "#shared/thread/activity.ts";
import { memo } from "react";
import { LibraryAvatar } from "./library-avatar.tsx";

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
  motion?: AvatarMotionMode;
  /** A tap makes the avatar move. */
  pokeable?: boolean;
  /** Shown in place of what the bot does right now. */
  activity?: LogoAvatarActivity | undefined;
}

/** A bot, wherever one is shown. Every avatar set has the library look, which never moves. */
export const BotAvatar = memo(function BotAvatar(props: BotAvatarProps) {
  return <LibraryAvatar {...props} />;
});
