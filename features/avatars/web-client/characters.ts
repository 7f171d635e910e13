/*
 * Holds the figures a bot can have as plain data: an outline in a square of 100 by 100, the places
 * of the eyes and the mouth, and light spots for some. A character names its mouth by a key of the
 * mouth table, whose paths lie about 0 0 and so have to be moved to the character's own height.
 * Some outlines are written out as SVG paths, some join several closed parts from the path
 * helpers, and one is computed when the module loads.
 */
import { ellipsePath as ellipse, roundedRectPath } from "../paths.ts";

/** Lengths are those of a square of 100 by 100. */
export interface Character {
  id: string;
  /** Its parts all run clockwise: where two of opposite directions overlap, there would be a hole. */
  path: string;
  /** Where both eyes lie, and how far from the line in the middle. */
  eyeY: number;
  /**
   * Half the distance between the eyes: 16 puts them at x 34 and x 66.
   */
  eyeGap: number;
  /**
   * A key of the table below, so the type check turns down a mouth that has no path there.
   */
  mouth: keyof typeof MOUTHS;
  /**
   * A smile at 66 has its ends at that height and its lowest point at 68.75, as the curve goes
   * halfway to its control point.
   */
  mouthY: number;
  /** Light spots. */
  marks?: readonly (readonly [cx: number, cy: number, rx: number, ry: number])[];
}

/** About their own origin. One that isn't filled is a line. */
export const MOUTHS = {
  smile: { d: "M-5.5 0Q0 5.5 5.5 0", filled: false },
  grin: { d: "M-6.5 -1H6.5C6.5 4 3.6 7.5 0 7.5C-3.6 7.5 -6.5 4 -6.5 -1Z", filled: true },
  open: {
    d: "M0 -3C2.4 -3 3.2 -1 3.2 1.4C3.2 3.6 1.8 4.6 0 4.6C-1.8 4.6 -3.2 3.6 -3.2 1.4C-3.2 -1 -2.4 -3 0 -3Z",
    filled: true,
  },
  cat: { d: "M-6 -0.5Q-3 4.6 0 0.4Q3 4.6 6 -0.5", filled: false },
};

/**
 * Builds a closed outline of 96 short lines whose radius swings six times between 43.6 and 36.4.
 * Angle 0 is the top, and as x takes the sine and y falls with the cosine, the points run
 * clockwise, as a character's path must. Point 0 is 50.00 6.40; point 8, at 30 degrees, lies in
 * the first dip at 68.20 18.48.
 */
function rosette(): string {
  const points = Array.from({ length: 96 }, (_, index) => {
    const angle = (2 * Math.PI * index) / 96;
    const radius = 40 * (1 + 0.09 * Math.cos(6 * angle));
    const [x, y] = [50 + radius * Math.sin(angle), 50 - radius * Math.cos(angle)];
    return `${x.toFixed(2)} ${y.toFixed(2)}`;
  });
  return `M${points.join("L")}Z`;
}

/** Stored avatar values name a character by its position: never change the order. */
// oxfmt-ignore
export const BOT_CHARACTERS: readonly Character[] = [
  { id: "flower", eyeY: 48, eyeGap: 16, mouth: "smile", mouthY: 66, path: rosette() },
  {
    id: "mushroom", eyeY: 38, eyeGap: 17, mouth: "grin", mouthY: 66,
    path: "M50 8C26 8 8 26 8 46c0 6 4 10 10 10h12v22c0 8 6 14 14 14h12c8 0 14-6 14-14V56h12c6 0 10-4 10-10C92 26 74 8 50 8Z",
    marks: [[50, 16, 7, 4.6], [17, 31, 4, 3.4], [83, 31, 4, 3.4]],
  },
  {
    id: "drop", eyeY: 60, eyeGap: 14, mouth: "open", mouthY: 76,
    path: "M50 6S14 44 14 64c0 18 16 30 36 30s36-12 36-30C86 44 50 6 50 6Z",
  },
  {
    id: "heart", eyeY: 40, eyeGap: 15, mouth: "smile", mouthY: 57,
    path: "M50 90S8 62 8 34C8 20 19 10 32 10c9 0 15 5 18 11 3-6 9-11 18-11 13 0 24 10 24 24 0 28-42 56-42 56Z",
  },
  {
    id: "cloud", eyeY: 60, eyeGap: 17, mouth: "cat", mouthY: 75,
    path: roundedRectPath(8, 52, 84, 34, 17) + ellipse(33, 49, 21, 21) + ellipse(60, 40, 25, 25),
  },
  {
    id: "tile", eyeY: 46, eyeGap: 17, mouth: "smile", mouthY: 66,
    path: "M30 10h40c14 0 22 8 22 22v36c0 14-8 22-22 22H30C16 90 8 82 8 68V32C8 18 16 10 30 10Z",
  },
  {
    id: "ghost", eyeY: 44, eyeGap: 16, mouth: "open", mouthY: 62,
    path: "M10 86V48C10 26 28 8 50 8s40 18 40 40v38C90 96 63.3 96 63.3 86C63.3 96 36.7 96 36.7 86C36.7 96 10 96 10 86Z",
  },
  {
    id: "bubble", eyeY: 44, eyeGap: 16, mouth: "smile", mouthY: 62,
    path: "M50 10c24 0 42 16 42 38 0 22-18 38-40 38-4 0-8 0-12-1L22 94l4-16C14 71 8 60 8 48 8 26 26 10 50 10Z",
  },
  {
    id: "cat", eyeY: 56, eyeGap: 18, mouth: "cat", mouthY: 72,
    path: `${ellipse(50, 60, 40, 33)}M11 50C9 34 11 18 16 10C18 7 22 8 26 11C32 15 38 21 44 29ZM56 29C62 21 68 15 74 11C78 8 82 7 84 10C89 18 91 34 89 50Z`,
    marks: [[20, 24, 2.6, 6], [80, 24, 2.6, 6]],
  },
  {
    id: "bear", eyeY: 50, eyeGap: 17, mouth: "smile", mouthY: 71,
    path: ellipse(50, 56, 38, 36) + ellipse(21, 24, 13, 13) + ellipse(79, 24, 13, 13),
    marks: [[21, 24, 6.4, 6.4], [79, 24, 6.4, 6.4], [50, 68, 15, 11]],
  },
  {
    id: "sprout", eyeY: 60, eyeGap: 16, mouth: "smile", mouthY: 76,
    path: `${ellipse(50, 62, 36, 31)}M50 33C32 36 20 26 20 12C34 10 46 18 50 33ZM50 33C54 18 66 10 80 12C80 26 68 36 50 33Z`,
  },
  {
    id: "bunny", eyeY: 62, eyeGap: 17, mouth: "cat", mouthY: 77,
    path: ellipse(50, 64, 36, 29) + ellipse(34, 25, 9, 20) + ellipse(66, 25, 9, 20),
    marks: [[34, 26, 4.2, 13], [66, 26, 4.2, 13]],
  },
];

export const BOT_CHARACTER_COUNT = BOT_CHARACTERS.length;
