/*
 * Draws still bots as SVG in a square of 200 by 200, alone or up to three in one badge. Both
 * components first resolve the stored value, then leave stem, body and eyes to one shared figure
 * inside a square that scales to the wanted size. The figure is drawn upright, so the component
 * around it has to apply the tilt. Both are memoized: a style or member list built anew for each
 * render makes them draw again.
 */
import { type CSSProperties, memo, type ReactNode } from "react";
import { ORGANIC_STEM_COLOR } from "../library/organic-value.ts";
import { type ResolvedOrganicAvatar, resolveOrganicAvatar } from "./organic-avatar.ts";
import { buildOrganicEyePath } from "./organic-eye.ts";
import { ORGANIC_STEM_PATH } from "./organic-shapes.ts";

export interface BoxProps {
  /** In CSS pixels. */
  size?: number;
  className?: string;
  style?: CSSProperties;
}

export interface OrganicBotAvatarProps extends BoxProps {
  /** The bot's stored avatar value. */
  color: string;
  /** Picks the shape when the value names none. */
  identity?: string;
  /** Changes nothing: this look never moves. */
  isWorking?: boolean;
  /**
   * Without it a click doesn't call onPoke.
   */
  pokeable?: boolean;
  onPoke?: () => void;
}

const box = (size: number): CSSProperties => ({
  position: "relative",
  display: "inline-flex",
  alignItems: "center",
  justifyContent: "center",
  flexShrink: 0,
  width: size,
  height: size,
  userSelect: "none",
});

/** One bot, still. */
export const OrganicBotAvatar = memo(function OrganicBotAvatar(props: OrganicBotAvatarProps) {
  const { color, identity, size = 48, className, style, pokeable = false, onPoke } = props;
  const avatar = resolveOrganicAvatar(color, identity);
  if (avatar.imageUrl) {
    // The caller's style is spread after this one, so it wins where both set a property.
    const round = { ...box(size), borderRadius: "50%", overflow: "hidden" };
    return (
      <div className={className} style={{ ...round, ...style }}>
        <img alt="" src={avatar.imageUrl} style={covering} />
      </div>
    );
  }
  return (
    <div
      className={className}
      style={{ ...box(size), cursor: pokeable ? "pointer" : undefined, ...style }}
      onClick={pokeable ? onPoke : undefined}
    >
      <Square size={size}>
        <g transform={`rotate(${avatar.tilt} 100 100)`}>
          <Figure avatar={avatar} />
        </g>
      </Square>
    </div>
  );
});

/**
 * Crops a photo that isn't square instead of stretching it.
 */
const covering: CSSProperties = { width: "100%", height: "100%", objectFit: "cover" };

export interface OrganicClusterAvatarProps extends BoxProps {
  members: readonly { botId: string; color: string }[];
}

/**
 * Where the middle of each member lies in the square of 200. Their number is also the limit on
 * members shown, and a later one is painted over an earlier one.
 */
const slots = ["142 60", "64 138", "140 142"];

/** The first three bots of a group in one badge. A bot with a photo stands there as its shape. */
export const OrganicClusterAvatar = memo(function OrganicClusterAvatar({
  members,
  size = 48,
  className,
  style,
}: OrganicClusterAvatarProps) {
  return (
    <div className={className} style={{ ...box(size), ...style }}>
      <Square size={size}>
        {members.slice(0, slots.length).map(({ botId, color }, index) => {
          const avatar = resolveOrganicAvatar(color, botId);
          // Read it from right to left: the middle of the figure goes to 0 0, is turned and shrunk
          // there, and then moves to its slot. Without a tilt, the point 100 0 becomes 0 -100,
          // then 0 -43, and lands at 142 17 in the first slot.
          const place = `translate(${slots[index]}) scale(0.43) rotate(${avatar.tilt}) translate(-100 -100)`;
          return (
            <g key={slots[index]} transform={place}>
              {/* An edge in the page's color cuts the member out of those behind it. */}
              <path d={avatar.d} fill="none" style={halo} />
              <Figure avatar={avatar} eyeScale={1.25} />
            </g>
          );
        })}
      </Square>
    </div>
  );
});

/**
 * Half of the stroke lies outside the body: 11 units, or 4.73 after the scale of 0.43, which is
 * about 1.1 pixels in a badge of 48.
 */
const halo: CSSProperties = {
  stroke: "var(--canvas, #FFFFFF)",
  strokeWidth: 22,
  strokeLinejoin: "round",
};

/**
 * Overflow stays visible, so a part that reaches past the square isn't cut off.
 */
export const Square = ({ size, children }: { size: number; children: ReactNode }) => (
  <svg
    aria-hidden
    width={size}
    height={size}
    viewBox="0 0 200 200"
    style={{ position: "relative", overflow: "visible" }}
  >
    {children}
  </svg>
);

/**
 * The stem comes first, so the body lies over it where they overlap; it stands at the outline's
 * first point, which is its top. An eyeScale left out is passed on as undefined, and
 * buildOrganicEyePath then takes its own default of 1.05.
 */
function Figure({ avatar, eyeScale }: { avatar: ResolvedOrganicAvatar; eyeScale?: number }) {
  const { hasStem, points, eyeGap, eyeY } = avatar.shape;
  return (
    <>
      {hasStem && (
        <path
          d={ORGANIC_STEM_PATH}
          transform={`translate(100 ${points[0]!.y})`}
          fill={ORGANIC_STEM_COLOR}
        />
      )}
      <path d={avatar.d} fill={avatar.color} />
      <g fill={avatar.eyeColor}>
        <path d={buildOrganicEyePath(100 - eyeGap, eyeY, 0, 1, eyeScale)} />
        <path d={buildOrganicEyePath(100 + eyeGap, eyeY, 0, 1, eyeScale)} />
      </g>
    </>
  );
}
