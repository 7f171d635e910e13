import { curvePath } from "./outline.ts";

type Pair = readonly [x: number, y: number];

/** The right half of an eye from top to bottom, open and smiling: the start, then three segments. */
// oxfmt-ignore
const rightHalf: readonly (readonly [open: Pair, smile: Pair])[] = [
  [[0, -13.2], [0, -10.8]],
  [[3.3, -13.2], [8.2, -10.8]], [[5.8, -10.6], [12.6, -6.2]], [[5.8, -6.8], [12.6, 1.2]],
  [[5.8, 0], [12.6, 4.6]], [[5.8, 0], [11.4, 7.6]], [[5.8, 6.8], [3.3, 1.8]],
  [[5.8, 10.6], [3.1, -0.8]], [[3.3, 13.2], [2, -1.8]], [[0, 13.2], [0, -1.8]],
];

/** An upright capsule that closes as blink goes to 0 and becomes an arch as smile goes to 1. */
export function buildOrganicEyePath(x: number, y: number, smile = 0, blink = 1, scale = 1.05) {
  const smiling = Math.min(Math.max(smile, 0), 1);
  const openness = blink + (Math.max(0.75, blink) - blink) * smiling;
  const height = Math.max(0.08, openness) * scale;
  const width = (1 + 0.15 * (1 - openness)) * scale;
  const between = (open: number, smiled: number) => open + (smiled - open) * smiling;
  const place = (side: number) =>
    rightHalf.map(([open, smiled]) => ({
      x: x + side * between(open[0], smiled[0]) * width,
      y: y + between(open[1], smiled[1]) * height,
    }));
  const points = [...place(1), ...place(-1).toReversed().slice(1)];
  const segments = [1, 4, 7, 10, 13, 16].map((start) => points.slice(start, start + 3));
  return curvePath(points[0]!, segments);
}
