/*
 * Draws a bot as a still shape of the library look or as its photo, in a frame that shows whether
 * it works and whether it is muted.
 */
import { Drawing } from "#platform/media/drawing.tsx";
import { Picture } from "#platform/media/picture.tsx";
import { isRunWorking } from "#shared/runs/run-status.ts";
import { useResolvedAppearance } from "#ui/theme/appearance.ts";
import { useState } from "react";
import { AvatarFrame } from "./avatar-frame.tsx";
import type { BotAvatarProps } from "./bot-avatar.tsx";
import { libraryPaths } from "./library-paths.ts";

export function LibraryAvatar(props: BotAvatarProps) {
  const { color, identity, size = 54, status, composing, muted = false, motion } = props;
  // The sign of work is left out while the bot writes its reply, and also when the motion is
  // "running".
  const isWorking = isRunWorking(status) && !composing && motion !== "running";
  const body = { color, identity, size };
  return (
    <AvatarFrame size={size} isWorking={isWorking} isMuted={muted}>
      {color.startsWith("data:image/") ? <Photo {...body} /> : <Shape {...body} />}
    </AvatarFrame>
  );
}

interface BodyProps {
  color: string;
  identity: string | undefined;
  size: number;
}

function Photo({ color, identity, size }: BodyProps) {
  // Holds the address that failed, not just a flag. A new photo differs from it and gets its own
  // try, with nothing to reset.
  const [broken, setBroken] = useState<string>();
  if (broken === color) return <Shape color="" identity={identity} size={size} />;
  return (
    <Picture source={color} size={size} fit="cover" isRound onError={() => setBroken(color)} />
  );
}

function Shape({ color, identity, size }: BodyProps) {
  const appearance = useResolvedAppearance();
  const paths = libraryPaths(color, identity, size, appearance);
  // The view box matches the square of 200 by 200 in which libraryPaths lays out its outlines.
  return <Drawing size={size} viewBox="0 0 200 200" paths={paths} />;
}
