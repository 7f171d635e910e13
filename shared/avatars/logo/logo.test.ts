/*
 * Pins down the mascot's traits, its palette and its motion with fixed numbers. The motion cases
 * run on traits with a simple phase and blink delay, so that a time can be worked out by hand from
 * the tracks.
 */
import { expect, test } from "vitest";
import { LOGO_AVATAR_MOTION_TRACKS, logoAvatarFrame } from "./motion.ts";
import { logoAvatarPaint } from "./paint.ts";
import { logoAvatarTraits } from "./traits.ts";

test("a mascot's traits are those that the other clients give it", () => {
  expect(logoAvatarTraits("abc")).toMatchObject({
    color: "#9DE753",
    blinkVariant: "three",
    blinkDelayMs: -11_821.815,
    phase: expect.closeTo(0.46324, 5),
    side: -1,
    periods: { working: 6000, writing: 2000 },
  });
  expect(logoAvatarTraits("default")).toMatchObject({ color: "#D77DEB", side: 1 });
  expect(logoAvatarTraits("abc", "Forge Orange").originalOrange).toBe(true);
});

// Short hex colors are doubled to six digits, and the brand orange wins over the color that is
// passed in.
test.each([
  ["#3B82F6", false, { light: "#4292ff", shadow: "#2f68c5", flank: "#224b8f", rim: "#ebf3fe" }],
  ["#abc", false, { base: "#aabbcc", light: "#bed1e4" }],
  ["#abc", true, { base: "#ff7b08", light: "#ff8a09", contact: "#961b00" }],
])("the palette of %s (brand orange: %s)", (color, isOrange, palette) => {
  expect(logoAvatarPaint(color, isOrange)).toMatchObject(palette);
});

test.each(Object.entries(LOGO_AVATAR_MOTION_TRACKS))("the track %s loops", (_, track) => {
  const times = track.map(([progress]) => progress);
  // Equal only if the times start at 0, end at 1 and rise without duplicates. Two equal times
  // would leave a stretch of no length to divide by.
  expect(times).toEqual([...new Set([0, ...times, 1])].toSorted((a, b) => a - b));
  expect(track.at(-1)![1]).toBe(track[0]![1]);
});

/**
 * The delay puts blinks a second ahead: 3125 ms is 4125 in the round, 25 ms into the blink that
 * starts at 4100. That is halfway to closed, hence 0.53.
 */
const traits = { ...logoAvatarTraits("abc"), phase: 0, blinkDelayMs: -1000 };

test.each([
  ["idle", 0.74 * 24_000, { eyeX: -4, eyeY: -2 }],
  ["idle", -0.26 * 24_000, { eyeX: -4, eyeY: -2 }],
  ["working", 3125, { blink: expect.closeTo(0.53) }],
  ["working", 3160, { blink: 0.06 }],
  ["waiting", 3160, { blink: 1, lid: 0.9 }],
  ["reading", 0.26 * 6000, { eyeX: 10, pageX: 37 }],
  ["thinking", 0.3 * 6000, { eyeX: 12, eyeY: -12, lid: 0.8 }],
  ["computer", 0.6 * 6000, { pointerX: 7, selection: 0.85 }],
] as const)("%s at %i ms", (activity, ms, frame) => {
  expect(logoAvatarFrame(activity, traits, ms)).toMatchObject(frame);
});

test("a still frame knows no time", () => {
  const frame = logoAvatarFrame("thinking", traits, 3160, true);
  expect(frame).toMatchObject({ eyeX: 3, eyeY: -4, lid: 0.8, blink: 1 });
});
