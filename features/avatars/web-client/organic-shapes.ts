import { organicShapeToBezierPath, outline, type Point, ring } from "./outline.ts";

/** Lengths are those of a square of 200 by 200. */
export interface OrganicShape {
  id: string;
  name: string;
  /** Where both eyes lie, and how far from the line in the middle. */
  eyeY: number;
  eyeGap: number;
  /** In degrees, about the middle of the square. */
  tilt: number;
  hasStem: boolean;
  /** Clockwise from the top. */
  points: Point[];
}

const { PI, cos, sin, abs, sign } = Math;
const quarter = PI / 2;

/**
 * Stored avatar values name a shape by its position: never change the order. The app draws from a
 * finished copy, which library-figures.test.ts keeps up to date.
 */
// oxfmt-ignore
export const ORGANIC_SHAPES: readonly OrganicShape[] = [
  {
    id: "cloud", name: "蓬松云朵", eyeY: 102, eyeGap: 15, tilt: -10, hasStem: false,
    points: outline([62, 156], [
      [[36, 156], [20, 141], [20, 119]],
      [[20, 100], [32, 85], [49, 82]],
      [[52, 53], [74, 34], [102, 34]],
      [[129, 34], [150, 52], [154, 78]],
      [[170, 81], [181, 96], [181, 116]],
      [[181, 140], [164, 156], [138, 156]],
    ]),
  },
  {
    id: "blob", name: "果冻胖团", eyeY: 99, eyeGap: 15, tilt: -12, hasStem: false,
    points: ring((angle) => {
      const radius = 68 + 3 * cos(2 * angle - 0.35) + 2.4 * sin(3 * angle + 0.5) - 1.4 * cos(4 * angle);
      return [1.04 * radius * cos(angle), 0.97 * radius * sin(angle)];
    }),
  },
  {
    id: "teardrop", name: "软萌水滴", eyeY: 112, eyeGap: 14.5, tilt: -10, hasStem: false,
    points: outline([100, 26], [
      [[114, 26], [166, 84], [166, 124]],
      [[166, 155], [138, 174], [100, 174]],
      [[62, 174], [34, 155], [34, 124]],
      [[34, 84], [86, 26], [100, 26]],
    ]),
  },
  {
    id: "heart", name: "果冻心形", eyeY: 96, eyeGap: 15.5, tilt: -10, hasStem: false,
    points: outline([100, 54], [
      [[110, 36], [132, 28], [152, 36]],
      [[174, 45], [180, 74], [166, 104]],
      [[152, 134], [118, 164], [100, 170]],
      [[82, 164], [48, 134], [34, 104]],
      [[20, 74], [26, 45], [48, 36]],
      [[68, 28], [90, 36], [100, 54]],
    ]),
  },
  {
    id: "pillow", name: "充气软枕", eyeY: 99, eyeGap: 15, tilt: -12, hasStem: false,
    points: ring((angle) => {
      const [x, y] = [cos(angle), sin(angle)];
      const reach = 1 - 0.04 * cos(4 * angle);
      return [sign(x) * abs(x) ** 0.6 * 68 * reach, sign(y) * abs(y) ** 0.6 * 66 * reach];
    }),
  },
  {
    id: "pudding", name: "麻薯布丁", eyeY: 102, eyeGap: 14.5, tilt: -10, hasStem: false,
    points: outline([100, 30], [
      [[132, 30], [144, 58], [154, 92]],
      [[164, 124], [174, 142], [162, 158]],
      [[150, 171], [126, 171], [100, 171]],
      [[74, 171], [50, 171], [38, 158]],
      [[26, 142], [36, 124], [46, 92]],
      [[56, 58], [68, 30], [100, 30]],
    ]),
  },
  {
    id: "star", name: "五瓣星糖", eyeY: 101, eyeGap: 14.5, tilt: -8, hasStem: false,
    points: ring((angle) => {
      const turn = angle + quarter;
      const radius = 63 + 10 * cos(5 * turn) + 1.6 * cos(10 * turn);
      return [radius * cos(angle), radius * sin(angle)];
    }),
  },
  {
    id: "pumpkin", name: "软萌南瓜", eyeY: 104, eyeGap: 15.5, tilt: -10, hasStem: true,
    points: ring((angle) => {
      const groove = 1 - abs(sin(4 * (angle + quarter))) ** 0.65;
      const flat = sin(angle) ** 4;
      return [
        cos(angle) * (72 - 5.2 * groove),
        sin(angle) * (63 - 4.8 * groove - 5.5 * flat) + 4,
      ];
    }),
  },
];

export const ORGANIC_SHAPE_PATHS: readonly string[] = ORGANIC_SHAPES.map(({ points }) =>
  organicShapeToBezierPath(points),
);

/** About its own origin, which lies at the top of the body, behind it. */
export const ORGANIC_STEM_PATH =
  "M -5 4 C -6 -8, -10 -18, -15 -24 C -17 -27, -12 -31, -6 -29 C 2 -26, 6 -12, 7 4 Z";
