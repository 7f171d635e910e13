import type { DrawnPath } from "#platform/media/drawing.tsx";
import { contrastRatio } from "#shared/avatars/contrast.ts";
import { type Appearance, tokensForAppearance } from "#ui/theme/tokens.ts";
import { resolveOrganicAvatar } from "./kit/organic-avatar.ts";
import { buildOrganicEyePath } from "./kit/organic-eye.ts";
import { ORGANIC_SHAPE_PATHS, ORGANIC_SHAPES, ORGANIC_STEM_PATH } from "./kit/organic-shapes.ts";

/** What a still avatar of the library look is drawn with, in a square of 200 by 200. */
export function libraryPaths(
  value: string,
  identity: string | undefined,
  size: number,
  appearance: Appearance,
): DrawnPath[] {
  const { shapeIndex, color, eyeColor } = resolveOrganicAvatar(value, identity);
  const { stem, body, eyes } = figureOf(shapeIndex);
  const { background, input } = tokensForAppearance(appearance);

  /** A black bot on a black page, or a white one on a white page, gets an edge of one point. */
  const filled = (d: string, fill: string): DrawnPath =>
    contrastRatio(fill, background) > 1.2
      ? { d, fill }
      : { d, fill, stroke: input, strokeWidth: 200 / size };

  const figure = [filled(body, color), { d: eyes, fill: eyeColor }];
  return stem ? [filled(stem, "#231F20"), ...figure] : figure;
}

interface Figure {
  stem: string | undefined;
  body: string;
  eyes: string;
}

const figures: Figure[] = [];

/** Turned by its tilt once and for all: a list of chats draws hundreds of avatars. */
function figureOf(shapeIndex: number): Figure {
  return (figures[shapeIndex] ??= turnedFigure(shapeIndex));
}

function turnedFigure(shapeIndex: number): Figure {
  const { tilt, hasStem, eyeGap, eyeY, points } = ORGANIC_SHAPES[shapeIndex]!;
  const eyes = [100 - eyeGap, 100 + eyeGap].map((x) => buildOrganicEyePath(x, eyeY));
  return {
    stem: hasStem ? turned(ORGANIC_STEM_PATH, tilt, points[0]) : undefined,
    body: turned(ORGANIC_SHAPE_PATHS[shapeIndex]!, tilt),
    eyes: turned(eyes.join(" "), tilt),
  };
}

/** The path, moved and then turned about the middle of the square. */
function turned(path: string, degrees: number, move = { x: 0, y: 0 }): string {
  const [cos, sin] = [Math.cos((degrees * Math.PI) / 180), Math.sin((degrees * Math.PI) / 180)];
  return path.replaceAll(/(-?[\d.]+) (-?[\d.]+)/g, (_pair, x: string, y: string) => {
    const right = Number(x) + move.x - 100;
    const down = Number(y) + move.y - 100;
    return `${(100 + right * cos - down * sin).toFixed(1)} ${(100 + right * sin + down * cos).toFixed(1)}`;
  });
}
