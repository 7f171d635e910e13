import { useSyncExternalStore } from "react";
import { mobileLogoAvatarActivity } from "#client/thread/activity-feed.ts";
import { BadgedAvatar, showsWorkingDot } from "../badged-avatar.tsx";
import type { AvatarLookProps } from "../bot-avatar.tsx";
import { subscribeNothing, useAvatarOnScreen } from "../on-screen.tsx";
import { LogoAvatar } from "./logo-avatar.tsx";

/** The mascot, doing what its bot does right now. */
export function VelmorixAvatar(props: AvatarLookProps) {
  const { color, identity, size, status, composing, motion, muted = false } = props;
  // Behind a chat in which a bot begins to write, the inbox shows the same bot.
  const subscribe = useAvatarOnScreen() ? mobileLogoAvatarActivity.subscribe : subscribeNothing;
  const live = useSyncExternalStore(subscribe, () =>
    mobileLogoAvatarActivity.getActivity(identity ?? "", status),
  );
  const isWriting = composing && (live === "working" || live === "idle");
  const activity = props.activity ?? (isWriting ? "writing" : live);
  const isWorking = showsWorkingDot({ status, motion, composing: activity === "writing" });
  return (
    <BadgedAvatar size={size} isWorking={isWorking} isMuted={muted}>
      <LogoAvatar
        color={color}
        identity={identity}
        size={size}
        activity={activity}
        motion={motion}
      />
    </BadgedAvatar>
  );
}
