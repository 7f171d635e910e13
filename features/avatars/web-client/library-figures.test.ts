import { expect, test } from "vitest";
import { buildOrganicEyePath } from "./organic-eye.ts";
import { ORGANIC_SHAPE_PATHS, ORGANIC_SHAPES, ORGANIC_STEM_PATH } from "./organic-shapes.ts";

// After a change to the kit's shapes, "vitest run library-figures --update" writes the file anew.
test("the finished figures are the kit's shapes, turned by their tilt", async () => {
  const figures = ORGANIC_SHAPES.map(({ id, tilt, hasStem, eyeGap, eyeY, points }, index) => {
    const eyes = [100 - eyeGap, 100 + eyeGap].map((x) => buildOrganicEyePath(x, eyeY));
    return {
      id,
      stem: hasStem ? compact(turned(ORGANIC_STEM_PATH, tilt, points[0])) : undefined,
      body: compact(smoothed(turned(ORGANIC_SHAPE_PATHS[index]!, tilt))),
      eyes: compact(turned(eyes.join(" "), tilt)),
    };
  });
  const text = `${JSON.stringify(figures, null, 2)}\n`;
  await expect(text).toMatchFileSnapshot("../library/library-figures.json");
});

/** The path, moved and then turned about the middle of the square. */
function turned(path: string, degrees: number, move = { x: 0, y: 0 }): string {
  const [cos, sin] = [Math.cos((degrees * Math.PI) / 180), Math.sin((degrees * Math.PI) / 180)];
  return path.replaceAll(/(-?[\d.]+) (-?[\d.]+)/g, (_pair, x: string, y: string) => {
    const right = Number(x) + move.x - 100;
    const down = Number(y) + move.y - 100;
    const place = [100 + right * cos - down * sin, 100 + right * sin + down * cos];
    return place.map((length) => Number(length.toFixed(1))).join(" ");
  });
}

/** In a smooth outline each first control point mirrors the one before it, which "S" implies. */
const smoothed = (path: string) => path.replaceAll(/(?<=C.*)C [^,]+,/g, "S");

const compact = (path: string) => path.replaceAll(",", "").replaceAll(/ ?([MCSZ]) ?/g, "$1");
