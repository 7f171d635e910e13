import type { DrawnPath } from "#platform/media/drawing.tsx";
import { contrastRatio, isHexColor } from "#shared/avatars/contrast.ts";
import { type Appearance, tokensForAppearance } from "#ui/theme/tokens.ts";

/**
 * A black bot on a black page, or a white one on a white page, gets an edge. `point` is the length
 * of one point in the path's own units.
 */
export function bodyPath(
  d: string,
  fill: string,
  point: number,
  appearance: Appearance,
): DrawnPath {
  const { background, input } = tokensForAppearance(appearance);
  const blendsIn = isHexColor(fill) && contrastRatio(fill, background) <= 1.2;
  return blendsIn ? { d, fill, stroke: input, strokeWidth: point } : { d, fill };
}

export const ellipsePath = (cx: number, cy: number, rx: number, ry: number): string =>
  `M${cx} ${cy - ry}a${rx} ${ry} 0 0 1 0 ${2 * ry}a${rx} ${ry} 0 0 1 0 ${-2 * ry}Z`;

export function roundedRectPath(x: number, y: number, width: number, height: number, r: number) {
  const [across, down] = [width - 2 * r, height - 2 * r];
  const corner = (dx: number, dy: number) => `a${r} ${r} 0 0 1 ${dx} ${dy}`;
  return (
    `M${x + r} ${y}h${across}${corner(r, r)}v${down}${corner(-r, r)}` +
    `h${-across}${corner(-r, -r)}v${-down}${corner(r, -r)}Z`
  );
}
