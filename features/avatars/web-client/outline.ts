/*
 * Turns a body, given as cubic Bézier pieces or as a function of direction, into 56 points, and a
 * list of points into an SVG path. Bézier pieces become a fine polyline, then samples at equal
 * distances along it, which are put in clockwise order before the top is looked up, because that
 * index must belong to the final order. A body given by direction skips these steps, since its
 * angles already start at the top and run clockwise.
 */
import { closedCurve, type Point } from "#shared/avatars/closed-curve.ts";

export type { Point } from "#shared/avatars/closed-curve.ts";

const POINTS = 56;
const PIECES_A_SEGMENT = 160;
const SAMPLES = 320;

type Pair = readonly [x: number, y: number];
/** First control point, second control point, end. */
export type Segment = readonly [Pair, Pair, Pair];

/** Every body has as many points, the first at its top, so that one can turn into another. */
export function outline(start: Pair, segments: readonly Segment[]): Point[] {
  const samples = clockwise(evenlySpaced(flatten(start, segments)));
  const first = indexOfTop(samples);
  return Array.from({ length: POINTS }, (_, index) => {
    // 320 / 56 is no whole number, so the steps are 5 or 6 samples: index 1 takes sample 5, index
    // 2 sample 11.
    const step = Math.floor((index / POINTS) * SAMPLES);
    return samples[(first + step) % SAMPLES]!;
  });
}

/** A body whose points are given by their direction from the middle, beginning straight up. */
export const ring = (offset: (angle: number) => Pair): Point[] =>
  Array.from({ length: POINTS }, (_, index) => {
    // With y growing downwards, a rising angle runs clockwise: index 14 gives angle 0, the
    // rightmost direction.
    const [x, y] = offset(-Math.PI / 2 + (index / POINTS) * 2 * Math.PI);
    return { x: 100 + x, y: 100 + y };
  });

function flatten(start: Pair, segments: readonly Segment[]): Point[] {
  const line: Point[] = [{ x: start[0], y: start[1] }];
  let from = start;
  for (const [control1, control2, to] of segments) {
    for (let piece = 1; piece <= PIECES_A_SEGMENT; piece += 1) {
      const t = piece / PIECES_A_SEGMENT;
      const rest = 1 - t;
      const weights = [
        rest * rest * rest,
        3 * rest * rest * t,
        3 * rest * t * t,
        t * t * t,
      ] as const;
      const at = (axis: 0 | 1) =>
        weights[0] * from[axis] +
        weights[1] * control1[axis] +
        weights[2] * control2[axis] +
        weights[3] * to[axis];
      line.push({ x: at(0), y: at(1) });
    }
    from = to;
  }
  // Closes the line with a straight piece, which has no length if the last segment already ended
  // at the start.
  line.push(line[0]!);
  return line;
}

function evenlySpaced(line: readonly Point[]): Point[] {
  const lengths = [0];
  for (let index = 1; index < line.length; index += 1) {
    const [from, to] = [line[index - 1]!, line[index]!];
    lengths.push(lengths[index - 1]! + Math.hypot(to.x - from.x, to.y - from.y));
  }
  const last = line.length - 1;
  // Shared by the samples below: their targets only rise, so one pass over the line is enough.
  let cursor = 1;
  return Array.from({ length: SAMPLES }, (_, sample) => {
    const target = (sample / SAMPLES) * lengths[last]!;
    while (cursor < last && lengths[cursor]! < target) cursor += 1;
    const [from, to] = [line[cursor - 1]!, line[cursor]!];
    const begin = lengths[cursor - 1]!;
    // The lower bound avoids 0 / 0 on a piece without length.
    const share = (target - begin) / Math.max(lengths[cursor]! - begin, 1e-9);
    return { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share };
  });
}

function clockwise(points: Point[]): Point[] {
  let area = 0;
  points.forEach((point, index) => {
    const next = points[(index + 1) % points.length]!;
    area += point.x * next.y - next.x * point.y;
  });
  // The sum is twice the signed area, positive for clockwise because y grows downwards.
  return area < 0 ? points.toReversed() : points;
}

function indexOfTop(points: readonly Point[]): number {
  let top = 0;
  let best = Infinity;
  points.forEach(({ x, y }, index) => {
    // Nearness to the middle outweighs height, so a heart starts in its notch: (100, 54) scores
    // 3.6, (110, 36) 10.9.
    const distance = Math.abs(x - 100) + 0.15 * (y - 30);
    if (y >= 100 || distance >= best) return;
    best = distance;
    top = index;
  });
  return top;
}

const written = ({ x, y }: Point) => `${x.toFixed(2)} ${y.toFixed(2)}`;

/** "M … C …, …, … Z", every number with two decimals. */
export const curvePath = (start: Point, segments: readonly (readonly Point[])[]): string =>
  `M ${written(start)}${segments.map((segment) => ` C ${segment.map(written).join(", ")}`).join("")} Z`;

/** The smooth closed line through the points; empty when they enclose nothing. */
export function organicShapeToBezierPath(points?: readonly Point[] | null): string {
  if (!points || points.length < 3) return "";
  return curvePath(points[0]!, closedCurve(points));
}
