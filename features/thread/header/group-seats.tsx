/*
 * Draws the row as a single SVG. The members become seats, the seats give the width and the faces,
 * and each face is moved and scaled from its own units into its place. All but the last are then
 * masked with the outline of their right neighbor. The gaps are real holes, not rings in a
 * background color, so whatever lies behind the row shows through them.
 */
import { memo, useId } from "react";
import { View } from "react-native";
import Svg, { Defs, G, Mask, Rect } from "react-native-svg";
import type { GroupMember } from "#contract/bots/member.ts";
import { useMobileTokens, useResolvedAppearance } from "#ui/theme/appearance.ts";
import { type SeatFace, seatFace } from "./group-seat-faces.tsx";
import {
  GROUP_SEAT_SIZE,
  groupSeatGap,
  groupSeats,
  groupSeatStep,
  groupSeatsWidth,
} from "./group-seat-rules.ts";

export interface GroupSeatsProps {
  members: readonly GroupMember[];
  size?: number;
}

/** The faces of a group in a row, each cut out of the one before it. Only to look at. */
export const GroupSeats = memo(function GroupSeats({
  members,
  size = GROUP_SEAT_SIZE,
}: GroupSeatsProps) {
  const tokens = useMobileTokens();
  const appearance = useResolvedAppearance();
  // A page looks these names up in all of its drawings at once.
  const drawing = useId().replaceAll(/\W/g, "");
  const seats = groupSeats(members);
  // Three seats at size 28 take 28 + 2 * 17.5 = 63.
  const width = groupSeatsWidth(seats.length, size);
  const faces = seats.map((seat, index) =>
    seatFace(seat, { size, tokens, appearance, id: `${drawing}-clip-${index}` }),
  );

  /** Puts a face, drawn in its own units, into its seat. */
  const place = (index: number, { side }: SeatFace) =>
    `translate(${index * groupSeatStep(size)} 0) scale(${size / side})`;

  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      pointerEvents="none"
      style={{ width, height: size }}
    >
      <Svg width={width} height={size} viewBox={`0 0 ${width} ${size}`}>
        {faces.map((face, index) => {
          // Only the next seat has to be cut out: the one after it begins at 1.25 times the size,
          // beyond this face even with its ring. The last seat has nothing over it and needs no
          // mask.
          const next = faces[index + 1];
          const own = <G transform={place(index, face)}>{face.face}</G>;
          if (!next) return <G key={index}>{own}</G>;
          const mask = `${drawing}-mask-${index}`;
          // The outline is scaled along with its face, so the ring is first converted into that
          // face's units. At size 28 the gap is about 1.56; for a side of 100 that makes 5.56,
          // which the scale of 0.28 brings back to 1.56.
          return (
            <G key={index}>
              <Defs>
                <Mask
                  id={mask}
                  maskUnits="userSpaceOnUse"
                  x={0}
                  y={-size}
                  width={width}
                  height={3 * size}
                >
                  <Rect x={0} y={-size} width={width} height={3 * size} fill="white" />
                  <G transform={place(index + 1, next)}>
                    {next.outline((groupSeatGap(size) * next.side) / size)}
                  </G>
                </Mask>
              </Defs>
              <G mask={`url(#${mask})`}>{own}</G>
            </G>
          );
        })}
      </Svg>
    </View>
  );
});
