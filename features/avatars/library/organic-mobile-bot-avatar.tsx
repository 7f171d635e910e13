/*
 * Draws a bot of the library look with its badges, as a photo if the value holds one and as a
 * still shape otherwise.
 */
import { Drawing } from "#platform/media/drawing.tsx";
import { useResolvedAppearance } from "#ui/theme/appearance.ts";
import { AvatarPhoto } from "../avatar-photo.tsx";
import { BadgedAvatar, showsWorkingDot } from "../badged-avatar.tsx";
import type { AvatarLookProps } from "../bot-avatar.tsx";
import { libraryPaths } from "./library-paths.ts";

export function OrganicMobileBotAvatar(props: AvatarLookProps) {
  const { color, identity, size, muted = false } = props;
  const isPhoto = color.startsWith("data:image/");
  // Made in both cases, because a photo needs it as its fallback. The photo's address is not
  // passed on as a color.
  const shape = <Shape color={isPhoto ? "" : color} identity={identity} size={size} />;
  return (
    <BadgedAvatar size={size} isWorking={showsWorkingDot(props)} isMuted={muted}>
      {isPhoto ? <AvatarPhoto address={color} size={size} fallback={shape} /> : shape}
    </BadgedAvatar>
  );
}

function Shape({ color, identity, size }: Pick<AvatarLookProps, "color" | "identity" | "size">) {
  const appearance = useResolvedAppearance();
  // The size matters although the drawing is scaled: an edge one point wide takes 200 / size
  // units, which is 4 at 50 points.
  const paths = libraryPaths(color, identity, size, appearance);
  return <Drawing size={size} viewBox="0 0 200 200" paths={paths} />;
}
