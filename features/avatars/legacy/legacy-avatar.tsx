/*
 * Draws a bot of the legacy look inside its badges, as a photo or as a figure with eyes. Figure
 * asks for a clock from the run's state, the screen and the user's motion setting. As long as that
 * clock has been "still" since the avatar was mounted, a plain drawing is enough. Once it has been
 * anything else, MovingFigure takes over and stays, even when the clock stops again.
 */
import { useReducedMotion } from "#platform/look/use-reduced-motion.ts";
import { Drawing } from "#platform/media/drawing.tsx";
import { avatarClock, avatarLifeState } from "#shared/avatars/life/life-state.ts";
import { later } from "#ui/frame/later.tsx";
import { useMobileTokens, useResolvedAppearance } from "#ui/theme/appearance.ts";
import { AvatarPhoto } from "../avatar-photo.tsx";
import { BadgedAvatar, type BadgeColors, showsWorkingDot } from "../badged-avatar.tsx";
import type { AvatarLookProps } from "../bot-avatar.tsx";
import { useAvatarOnScreen } from "../on-screen.tsx";
import { useEver } from "../use-ever.ts";
import { type LegacyFigure, legacyFigure, viewBoxOf } from "./legacy-figure.ts";
import type { MovingFigureProps } from "./moving-figure.tsx";
import { useSettling } from "./use-settling.ts";

const badgeColors: BadgeColors = { border: "#000", fill: "#242428", symbol: "#ECECEE" };

/** A shipped shape, a blob or a photo. */
export function LegacyBotAvatar(props: AvatarLookProps) {
  const { color, size, muted = false } = props;
  const isWorking = showsWorkingDot(props);
  return (
    <BadgedAvatar size={size} isWorking={isWorking} isMuted={muted} badgeColors={badgeColors}>
      {color.startsWith("data:image/") ? <Photo {...props} /> : <Figure {...props} />}
    </BadgedAvatar>
  );
}

function Photo(props: AvatarLookProps) {
  const { secondary } = useMobileTokens();
  return (
    <AvatarPhoto
      address={props.color}
      size={props.size}
      backdrop={secondary}
      fallback={<Figure {...props} color="" />}
    />
  );
}

function Figure({ color, identity, size, status, composing, motion, pokeable }: AvatarLookProps) {
  const figure = legacyFigure(color, identity, size, useResolvedAppearance());
  const state = avatarLifeState(status, composing);
  // useSettling answers true in the same render in which the state turns idle, so the clock sees
  // no gap between the work and the settling after it.
  const clock = avatarClock({
    mode: motion,
    onScreen: useAvatarOnScreen(),
    hasEyes: true,
    size,
    state,
    settling: useSettling(state),
    reducedMotion: useReducedMotion(),
  });
  // Going back to the still drawing would unmount MovingFigure and lose the time and the pose that
  // it holds, and the next spell of work would begin from nothing.
  const hasMoved = useEver(clock !== "still");
  // This return has to stay below all the hooks above, which must run in the same order in every
  // render.
  if (!hasMoved) return <StillFigure figure={figure} size={size} />;
  return <MovingFigure {...{ figure, size, state, clock, motion, pokeable }} />;
}

/**
 * It also stands in while the script of the moving form loads, so the same figure is on the screen
 * before and during the wait.
 */
const StillFigure = ({ figure, size }: { figure: LegacyFigure; size: number }) => (
  <Drawing size={size} viewBox={viewBoxOf(figure)} paths={[figure.body, figure.eyes]} />
);

/** It brings the animation library along, so it comes only once an avatar has to move. */
const MovingFigure = later<MovingFigureProps>(
  async () => (await import("./moving-figure.tsx")).MovingFigure,
  StillFigure,
);
