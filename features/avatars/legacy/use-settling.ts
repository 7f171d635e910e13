import { useEffect, useState } from "react";
import { AVATAR_SETTLE_MS, type AvatarLifeState } from "#shared/avatars/life/life-state.ts";

/** True for a moment after the bot's work, from the very render in which it has become idle. */
export function useSettling(state: AvatarLifeState): boolean {
  const [wasBusy, setWasBusy] = useState(state !== "idle");
  const isIdle = state === "idle";
  if (!isIdle && !wasBusy) setWasBusy(true);
  const isSettling = isIdle && wasBusy;
  useEffect(() => {
    if (!isSettling) return undefined;
    const timer = setTimeout(() => setWasBusy(false), AVATAR_SETTLE_MS);
    return () => clearTimeout(timer);
  }, [isSettling]);
  return isSettling;
}
