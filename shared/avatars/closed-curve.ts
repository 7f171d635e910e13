export interface Point {
  x: number;
  y: number;
}

/** First control point, second control point, end. */
export type CurveSegment = [Point, Point, Point];

/** A smooth closed line through all the points (Catmull-Rom), which begins and ends at the first. */
export const closedCurve = (points: readonly Point[]): CurveSegment[] =>
  points.map((from, index) => {
    const at = (offset: number) => points[(index + offset + points.length) % points.length]!;
    const [before, to, after] = [at(-1), at(1), at(2)];
    return [
      { x: from.x + (to.x - before.x) / 6, y: from.y + (to.y - before.y) / 6 },
      { x: to.x - (after.x - from.x) / 6, y: to.y - (after.y - from.y) / 6 },
      to,
    ];
  });
