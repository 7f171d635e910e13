/*
 * Drives the motion by hand, without a display, and compares its frames with values that follow
 * from its timing. Each test makes its own motion, and time passes only through advance.
 */
import { expect, test } from "vitest";
import { OrganicMotion } from "./organic-motion.ts";
import { ORGANIC_SHAPES } from "./organic-shapes.ts";

function run(motion: OrganicMotion, seconds: number, framesASecond = 60) {
  for (let frame = 0; frame < seconds * framesASecond; frame++) motion.advance(1 / framesASecond);
  return motion.frame;
}

// Index -1 wraps to shape 7. The seed's top is 16 above the middle and the first scale is 0.75, so
// it starts 12 above, at 88. After 0.1 seconds all five droplets are in flight.
test("a seed takes up droplets, and bursts into its shape with a face and a stem", () => {
  const motion = new OrganicMotion(-1, "#000");
  expect(motion.frame).toMatchObject({ faceScale: 0, shadowScale: 0.25, rotation: -11 });
  expect(motion.frame.points[0]).toEqual({ x: 100, y: 88 });
  expect(run(motion, 0.1).droplets).toHaveLength(5);
  const grown = run(motion, 2);
  expect(grown).toMatchObject({ faceScale: 1, droplets: [], stemScale: expect.closeTo(1) });
  expect(Math.abs(grown.points[14]!.x - ORGANIC_SHAPES[7]!.points[14]!.x)).toBeLessThan(2);
});

// At 144 frames a second some frames are too short for a step and leave their time to the next, so
// both runs make 120 steps.
test("the motion is the same at every frame rate, and a long gap counts as a tenth of a second", () => {
  expect(run(new OrganicMotion(0, "#000"), 1, 30)).toEqual(
    run(new OrganicMotion(0, "#000"), 1, 144),
  );
  const motion = new OrganicMotion(0, "#000");
  for (const seconds of [0, -1, NaN, Infinity, 60]) motion.advance(seconds);
  expect(motion.time).toBeCloseTo(0.1);
});

// After 0.05 of 0.24 seconds the eased share is about 0.504, which makes 128, or 80 in hex. The
// red then starts from that gray.
test("a second color fades in from the one that is shown", () => {
  const motion = new OrganicMotion(0, "#000");
  motion.changeColor("#fff");
  const { color } = run(motion, 0.05);
  expect(color).toBe("#808080");
  motion.changeColor("#f00");
  expect(run(motion, 1 / 60).color).toBe("#996767");
  expect(run(motion, 1).color).toBe("#f00");
});

test("the eyes follow a name, and don't smile meanwhile", () => {
  const motion = new OrganicMotion(0, "#000");
  // 17 % 9 is 8, and (8 - 4) * 1.4 is 5.6.
  motion.setLook(true, 17);
  const look = { x: expect.closeTo(5.6), y: expect.closeTo(6.5) };
  expect(run(motion, 0.9)).toMatchObject({ look, smile: 0 });
});

// Each change settles at once, the poke is ignored, and advance returns without a tick.
test("under reduced motion changes are there at once, and nothing moves", () => {
  const motion = new OrganicMotion(0, "#000");
  run(motion, 0.3);
  motion.setReducedMotion(true);
  motion.changeShape(3);
  motion.changeColor("#fff");
  motion.poke();
  const { points } = ORGANIC_SHAPES[3]!;
  expect(run(motion, 1)).toMatchObject({ points, eyeColor: "#1C1C1E", floatY: 0, scaleX: 1 });
});
