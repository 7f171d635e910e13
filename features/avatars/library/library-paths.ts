import type { DrawnPath } from "#platform/media/drawing.tsx";
import type { Appearance } from "#ui/theme/tokens.ts";
import { bodyPath } from "../paths.ts";
// Computing these would add a tenth of a second to every start on a slow phone.
import figures from "./library-figures.json";
import {
  ORGANIC_STEM_COLOR,
  organicBodyColor,
  organicEyeColor,
  parseOrganicShapeIndex,
} from "./organic-value.ts";

/** What a still avatar of the library look is drawn with, in a square of 200 by 200. */
export function libraryPaths(
  value: string,
  identity: string | undefined,
  size: number,
  appearance: Appearance,
): DrawnPath[] {
  const { stem, body, eyes } = figures[parseOrganicShapeIndex(value, identity)]!;
  const color = organicBodyColor(value);
  const point = 200 / size;
  const figure = [
    bodyPath(body, color, point, appearance),
    { d: eyes, fill: organicEyeColor(color) },
  ];
  return stem ? [bodyPath(stem, ORGANIC_STEM_COLOR, point, appearance), ...figure] : figure;
}
