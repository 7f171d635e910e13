import type { ReactElement } from "react";
import {
  Circle,
  ClipPath,
  Ellipse,
  G,
  Image,
  Path,
  type PathProps,
  Rect,
  Text,
} from "react-native-svg";
import type { GroupMember } from "#contract/bots/member.ts";
import { mobileBotAvatarPresentation } from "#features/avatars/presentation.ts";
import { avatarIdentitySeed, organicAvatarPath } from "#shared/avatars/blob.ts";
import { SHIPPED_BOT_AVATAR_CENTER, SHIPPED_BOT_AVATAR_VIEWBOX } from "#shared/avatars/shapes.ts";
import { botEyeColor } from "#ui/theme/bot-palette.ts";
import { translucentColor } from "#ui/theme/colors.ts";
import type { DesignTokens } from "#ui/theme/tokens.ts";
import type { GroupSeat } from "./group-seat-rules.ts";

/** One seat, drawn in the units of its own box. */
export interface SeatFace {
  box: { x: number; y: number; size: number };
  /** Its edge, for the hole in the seat below; `ring` is how far that reaches beyond it. */
  outline: (ring: number) => ReactElement;
  face: ReactElement;
}

interface SeatLook {
  size: number;
  tokens: DesignTokens;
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

function memberFace({ botId, name, color }: GroupMember, look: SeatLook): SeatFace {
  const avatar = mobileBotAvatarPresentation(color);
  if (avatar.kind === "image") return photoFace(avatar.imageUrl, look);
  if (avatar.kind === "shape") {
    return shapeFace(avatar.shapePath, avatar.color, avatar.eyeColor);
  }
  return blobFace(avatarIdentitySeed(botId || name || color), color);
}

function photoFace(address: string, { size, tokens, id }: SeatLook): SeatFace {
  const circle = { cx: size / 2, cy: size / 2, r: size / 2 };
  return {
    box: { x: 0, y: 0, size },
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

function shapeFace(path: string, color: string, eyeColor: string): SeatFace {
  const [x = 0, y = 0, size = 0] = SHIPPED_BOT_AVATAR_VIEWBOX.split(" ").map(Number);
  const center = SHIPPED_BOT_AVATAR_CENTER;
  const eye = { cy: center - 8, rx: 10, ry: 7, fill: eyeColor };
  return {
    box: { x, y, size },
    outline: (ring) => <Path d={path} {...hole(ring)} />,
    face: (
      <>
        <Path d={path} fill={color} />
        <Ellipse cx={center - 29} {...eye} />
        <Ellipse cx={center + 29} {...eye} />
      </>
    ),
  };
}

function blobFace(seed: number, color: string): SeatFace {
  const path = organicAvatarPath(seed);
  const eye = { y: -12, width: 7, height: 24, rx: 3.5, fill: botEyeColor };
  return {
    box: { x: -60, y: -60, size: 120 },
    outline: (ring) => <Path d={path} {...hole(ring)} />,
    face: (
      <>
        <Path d={path} fill={color} />
        <G rotation={(seed % 9) - 4}>
          <Rect x={-14} {...eye} />
          <Rect x={7} {...eye} />
        </G>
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
    box: { x: 0, y: 0, size: 24 },
    outline: (ring) => <Path {...hash} stroke="black" strokeWidth={2 + 2 * ring} />,
    face: <Path {...hash} stroke={faint(tokens)} strokeWidth={2} />,
  };
}

function moreFace(count: number, { size, tokens }: SeatLook): SeatFace {
  const fontSize = Math.round(0.74 * size);
  const text = {
    x: size / 2,
    y: size / 2 + 0.36 * fontSize,
    fontSize,
    fontWeight: "600",
    textAnchor: "middle",
    children: `+${count}`,
  } as const;
  return {
    box: { x: 0, y: 0, size },
    outline: (ring) => <Text {...text} {...hole(ring)} />,
    face: <Text {...text} fill={faint(tokens)} />,
  };
}

const faint = ({ mutedForeground }: DesignTokens) => translucentColor(mutedForeground, 0.3);
