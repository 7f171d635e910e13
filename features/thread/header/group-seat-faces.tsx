/*
 * Turns a seat of a group into SVG elements. The seat's kind picks the drawing, and for a member
 * its color and avatar set choose between photo, library figure, mascot and legacy figure. Each
 * drawing comes back in the same shape, in units of its own, so the caller can scale it by `side`
 * and cut its outline out of the seat below without knowing which one it is. Whatever a drawing
 * refers to by name carries the `id` of its look, as all seats end up in one SVG.
 */
import type { ReactNode } from "react";
import {
  Circle,
  ClipPath,
  G,
  Image,
  parse,
  Path,
  type PathProps,
  Rect,
  Text,
} from "react-native-svg";
import type { GroupMember } from "#contract/bots/member.ts";
import { legacyFigure } from "#features/avatars/legacy/legacy-figure.ts";
import { libraryPaths } from "#features/avatars/library/library-paths.ts";
import {
  isMascot,
  MASCOT_CORNER,
  mascotBody,
  mascotEyes,
} from "#features/avatars/logo/mascot-figure.ts";
import { logoAvatarTraits } from "#shared/avatars/logo/traits.ts";
import { translucentColor } from "#ui/theme/colors.ts";
import type { Appearance, DesignTokens } from "#ui/theme/tokens.ts";
import type { GroupSeat } from "./group-seat-rules.ts";

/** One seat, drawn in its own units. */
export interface SeatFace {
  /** Of its square, in these units. */
  side: number;
  /** Its edge, for the hole in the seat below; `ring` is how far that reaches beyond it. */
  outline: (ring: number) => ReactNode;
  face: ReactNode;
}

interface SeatLook {
  /**
   * The width that the seat takes up in the row; a figure may be drawn in other units, which its
   * `side` then tells.
   */
  size: number;
  tokens: DesignTokens;
  appearance: Appearance;
  /** For what the drawing refers to inside itself. */
  id: string;
}

export function seatFace(seat: GroupSeat, look: SeatLook): SeatFace {
  switch (seat.kind) {
    case "member":
      return memberFace(seat.member, look);
    case "more":
      return moreFace(seat.count, look);
    case "group":
      break;
  }
  return groupFace(look);
}

/** Black cuts a hole into a mask. */
const hole = (
  ring: number,
): Pick<PathProps, "fill" | "stroke" | "strokeWidth" | "strokeLinejoin"> => ({
  fill: "black",
  stroke: "black",
  strokeWidth: 2 * ring,
  strokeLinejoin: "round",
});

/** The face that the member has everywhere else. */
function memberFace({ botId, name, color, avatarSet }: GroupMember, look: SeatLook): SeatFace {
  // A photo is known by its data URI in `color`, before the avatar set is looked at, so it wins
  // over any set.
  if (color.startsWith("data:image/")) return photoFace(color, look);
  const identity = botId || name;
  if (avatarSet === "library") return libraryFace(color, identity, look);
  return (isMascot(avatarSet, color) ? mascotFace : legacyFace)(color, identity, look);
}

/**
 * The body is SVG text, so its names are changed before it is parsed. With the id `x-clip-0`,
 * `id="a"` becomes `id="x-clip-0-a"` and `url(#a)` becomes `url(#x-clip-0-a)`: `$&` keeps what was
 * matched, and definition and reference still meet.
 */
function mascotFace(value: string, identity: string, look: SeatLook): SeatFace {
  const { size, tokens, appearance, id } = look;
  const traits = logoAvatarTraits(identity || value, value);
  // All seats are one drawing, in which two mascots must not share their gradients.
  const body = mascotBody(traits, size, appearance).replaceAll(/id="|url\(#/g, `$&${id}-`);
  // One shape serves as clip, ground, border and hole, so the hole follows the visible edge. Its
  // units are 100 to a side at any size.
  const plate = { width: 100, height: 100, rx: 100 * MASCOT_CORNER };
  return {
    side: 100,
    // A stroke lies half inside and half outside its edge, so the `2 * ring` of `hole` reaches
    // exactly `ring` beyond the plate.
    outline: (ring) => <Rect {...plate} {...hole(ring)} />,
    face: (
      <>
        <ClipPath id={id}>
          <Rect {...plate} />
        </ClipPath>
        <G clipPath={`url(#${id})`}>
          <Rect {...plate} fill={tokens.sidebar} />
          {parse(body)?.children}
          <Path {...mascotEyes(traits.color, tokens)} />
        </G>
        <Rect {...plate} fill="none" stroke={tokens.border} strokeWidth={1} />
      </>
    ),
  };
}

function legacyFace(value: string, identity: string, { size, appearance }: SeatLook): SeatFace {
  const { corner, side, body, eyes } = legacyFigure(value, identity, size, appearance);
  // Moves the figure's corner to 0, from where the caller scales. The outline needs the same
  // shift, or the hole would lie beside the face.
  const toCorner = `translate(${-corner} ${-corner})`;
  return {
    side,
    outline: (ring) => <Path d={body.d} transform={toCorner} {...hole(ring)} />,
    face: (
      <G transform={toCorner}>
        <Path {...body} />
        <Path {...eyes} />
      </G>
    ),
  };
}

function libraryFace(value: string, identity: string, { size, appearance }: SeatLook): SeatFace {
  const paths = libraryPaths(value, identity, size, appearance);
  return {
    side: 200,
    // Every path is cut out, so the hole is the union of them all.
    outline: (ring) => paths.map(({ d }) => <Path key={d} d={d} {...hole(ring)} />),
    face: paths.map((path) => <Path key={path.d} {...path} />),
  };
}

function photoFace(address: string, { size, tokens, id }: SeatLook): SeatFace {
  // Drawn in the row's own units, so `side` equals `size` and the face is scaled by 1.
  const circle = { cx: size / 2, cy: size / 2, r: size / 2 };
  return {
    side: size,
    outline: (ring) => <Circle {...circle} {...hole(ring)} />,
    face: (
      <>
        <ClipPath id={id}>
          <Circle {...circle} />
        </ClipPath>
        <Circle {...circle} fill={tokens.muted} />
        <Image
          href={{ uri: address }}
          width={size}
          height={size}
          preserveAspectRatio="xMidYMid slice"
          clipPath={`url(#${id})`}
        />
      </>
    ),
  };
}

function groupFace({ tokens }: SeatLook): SeatFace {
  const hash = {
    d: "M9.5 4L8 20M16 4L14.5 20M4.5 9H20M4 15H19.5",
    fill: "none",
    strokeLinecap: "round",
  } as const;
  return {
    side: 24,
    outline: (ring) => <Path {...hash} stroke="black" strokeWidth={2 + 2 * ring} />,
    face: <Path {...hash} stroke={translucentColor(tokens.mutedForeground, 0.3)} strokeWidth={2} />,
  };
}

/** Small and at the far end, where it leaves the face under its seat to be seen. */
function moreFace(count: number, { size, tokens }: SeatLook): SeatFace {
  // At size 28 this is 12.88, rounded to 13. The baseline then lies at 14 + 0.36 * 13 = 18.68,
  // below the middle, so that the digits stand about centered.
  const fontSize = Math.round(0.46 * size);
  const text = {
    x: size,
    y: size / 2 + 0.36 * fontSize,
    fontSize,
    fontWeight: "600",
    textAnchor: "end",
    children: `+${count}`,
  } as const;
  return {
    side: size,
    outline: (ring) => <Text {...text} {...hole(ring)} />,
    face: <Text {...text} fill={tokens.mutedForeground} />,
  };
}
