/*
 * Turns an identity into the outline of a blob, written as SVG path data. The identity is hashed
 * to a seed, whose remainder by ten picks one of ten rings of points around (0, 0).
 * organicAvatarPath distorts that ring slightly, cuts its corners and lays a closed curve through
 * the result. The number and order of the families decide who gets which blob, so changing either
 * gives existing identities another one.
 */
import { closedCurve, type Point } from "./closed-curve.ts";

export const ORGANIC_AVATAR_FAMILY_COUNT = 10;
export const ORGANIC_AVATAR_HEART_FAMILY = 6;

/** The number from which a bot's blob follows: one bot has one blob on every screen and client. */
export function avatarIdentitySeed(identity: string): number {
  let hash = 0;
  for (let index = 0; index < identity.length; index += 1) {
    // Math.imul and "| 0" keep the hash a signed 32-bit integer, where ordinary multiplication
    // would lose low digits in long texts. "ab" gives 97 * 31 + 98 = 3105.
    hash = (Math.imul(hash, 31) + identity.charCodeAt(index)) | 0;
  }
  return Math.abs(hash);
}

export const organicAvatarFamily = (identity: string): number =>
  avatarIdentitySeed(identity) % ORGANIC_AVATAR_FAMILY_COUNT;

/** Two of the families are round and look alike. */
export const organicAvatarLook = (family: number): number => (family === 8 ? 2 : family);

const familyNumbers = Array.from({ length: ORGANIC_AVATAR_FAMILY_COUNT }, (_, family) => family);

/**
 * Eight looks remain of ten families: the heart is left out, and 8 falls together with 2.
 */
export const ORGANIC_AVATAR_LOOKS: readonly number[] = [
  ...new Set(
    familyNumbers
      .filter((family) => family !== ORGANIC_AVATAR_HEART_FAMILY)
      .map((family) => organicAvatarLook(family)),
  ),
];

/** An identity whose blob is of this family. */
export function organicAvatarSampleIdentity(family: number): string {
  // Without this check the search below would never end, since no identity has such a family.
  if (!familyNumbers.includes(family)) throw new RangeError("No such avatar family");
  let count = 0;
  while (organicAvatarFamily(`look-${family}-${count}`) !== family) count += 1;
  return `look-${family}-${count}`;
}

const ring = (count: number, pointAt: (angle: number) => Point): Point[] =>
  Array.from({ length: count }, (_, index) => pointAt((index / count) * 2 * Math.PI));

const flower = (count: number, lobes: number, radius: number, depth: number) =>
  ring(count, (angle) => {
    // The distance swings between radius - depth and radius + depth, once per lobe: from 39 to 49
    // for the flower with five lobes.
    const reach = radius + depth * Math.cos(lobes * angle);
    return { x: reach * Math.cos(angle), y: reach * Math.sin(angle) };
  });

/** "x,y x,y …" about (0, 0), with y pointing down. */
const drawn = (text: string): Point[] =>
  text.split(" ").map((pair) => {
    const [x = 0, y = 0] = pair.split(",").map(Number);
    return { x, y };
  });

/**
 * The root of the size with the sign kept. Applied to cosine and sine it pushes a circle out
 * towards its corners: at 45 degrees 0.71 becomes 0.84.
 */
const softRoot = (value: number) => Math.sign(value) * Math.sqrt(Math.abs(value));

// oxfmt-ignore
const drawFamilies = (): Point[][] => [
  drawn("-43,22 -51,16 -53,6 -49,-4 -40,-12 -30,-13 -27,-24 -18,-34 -6,-36 4,-32 12,-42 25,-45 37,-38 43,-27 42,-17 51,-11 56,0 54,12 46,20 30,24 0,25 -29,25"),
  drawn("0,-52 12,-35 28,-17 39,2 42,21 34,38 19,49 0,52 -19,49 -34,38 -42,21 -39,2 -28,-17 -12,-35"),
  drawn("-42,-23 -27,-40 -7,-46 14,-40 33,-27 46,-8 46,14 35,34 14,46 -8,46 -29,38 -43,21 -48,0"),
  flower(40, 5, 44, 5),
  flower(36, 6, 43, 7),
  ring(32, (angle) => ({ x: softRoot(Math.cos(angle)) * 46, y: softRoot(Math.sin(angle)) * 43 })),
  drawn("0,48 -14,36 -32,20 -45,0 -43,-20 -29,-36 -10,-39 0,-27 10,-39 29,-36 43,-20 45,0 32,20 14,36"),
  drawn("-48,35 -38,22 -34,-8 -27,-31 -12,-44 0,-48 12,-44 27,-31 34,-8 38,22 48,35 26,42 0,44 -26,42"),
  drawn("-45,-19 -28,-38 -4,-46 22,-41 42,-25 49,-2 42,23 22,42 -4,47 -29,38 -46,18 -50,0"),
  drawn("-50,0 -45,-20 -30,-38 0,-48 30,-38 45,-20 50,0 35,10 18,12 16,38 0,46 -16,38 -18,12 -35,10"),
];

/**
 * Drawn at the first call and then shared by all later ones, so the points must not be changed in
 * place.
 */
let families: Point[][] | undefined;

/** The blob as path data for the square "-60 -60 120 120". The phase, in radians, makes it wobble. */
export function organicAvatarPath(seed: number, phase = 0): string {
  families ??= drawFamilies();
  const family = seed % ORGANIC_AVATAR_FAMILY_COUNT;
  // The seed also sets the starting angle, so blobs of one family differ even at phase 0. A
  // negative seed has a negative remainder, finds no ring and gets number 5.
  const points = wobble(families[family] ?? families[5]!, ((seed % 360) * Math.PI) / 180 + phase);
  // The rings made by formula have 32 to 40 points and need one pass. The drawn ones are coarser
  // and get two, which makes four points of each.
  const isSmoothAlready = family >= 3 && family <= 5;
  return pathText(isSmoothAlready ? cutCorners(points) : cutCorners(cutCorners(points)));
}

function wobble(points: readonly Point[], angle: number): Point[] {
  const stretch = 1 + 0.035 * Math.sin(angle);
  // Because of the 1.7, the shape isn't back where it began after one full turn of the phase, only
  // after ten.
  const shear = 0.025 * Math.sin(1.7 * angle);
  const height = 1 + 0.025 * Math.cos(angle);
  return points.map(({ x, y }) => ({ x: x * stretch + y * shear, y: y * height }));
}

const cutCorners = (points: readonly Point[]): Point[] =>
  points.flatMap((point, index) => {
    // The remainder joins the last point to the first, so the ring stays closed.
    const next = points[(index + 1) % points.length]!;
    return [
      { x: 0.75 * point.x + 0.25 * next.x, y: 0.75 * point.y + 0.25 * next.y },
      { x: 0.25 * point.x + 0.75 * next.x, y: 0.25 * point.y + 0.75 * next.y },
    ];
  });

/** Halves go up, and a text never says "-0". */
const rounded = ({ x, y }: Point) => `${Math.round(x * 100) / 100} ${Math.round(y * 100) / 100}`;

function pathText(points: readonly Point[]): string {
  const segments = closedCurve(points).map((segment) => `C${segment.map(rounded).join(" ")}`);
  return `M${rounded(points[0]!)}${segments.join("")}Z`;
}
