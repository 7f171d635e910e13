import { mobileLogoAvatarActivity } from "#client/thread/activity-feed.ts";
import { useSyncExternalStore } from "react";
import { BadgedAvatar, showsWorkingDot } from "../badged-avatar.tsx";
import type { AvatarLookProps } from "../bot-avatar.tsx";
import { LogoAvatar } from "./logo-avatar.tsx";

/** The mascot, doing what its bot does right now. */
export function VelmorixAvatar(props: AvatarLookProps) {
  const { color, identity, size, status, composing, motion, muted = false } = props;
  const live = useSyncExternalStore(mobileLogoAvatarActivity.subscribe, () =>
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
