/*
 * Checks the avatars in three ways: by counting the native drawing views inside a row, by
 * following which functions the display thread can reach, and by searching the built bundle for
 * names. The last test starts no phone, but needs the Android export to lie in `dist` beforehand.
 */
import { readdirSync, readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { send, signedIn } from "../app.ts";
import { motion } from "../fakes/motion.ts";
import { flat, type View } from "../fakes/views.ts";
import type { Phone } from "../phone.ts";

/**
 * Counts the view itself too, since `flat` begins with it.
 */
const count = (view: View, name: string) => flat(view).filter((each) => each.name === name).length;

test("home draws the mascot, a library shape, a legacy shape and a photo", async () => {
  const { phone } = await signedIn();
  const row = (name: RegExp) =>
    phone.find((view) => name.test(String(view.given["accessibilityLabel"])));
  const mascot = await row(/^Ada/);
  expect(count(mascot, "RNSVGRadialGradient")).toBe(13);
  expect(count(mascot, "RNSVGMask")).toBe(2);
  expect(count(await row(/^Milo/), "RNSVGPath")).toBe(2);
  expect(count(await row(/^Nora/), "RNSVGPath")).toBe(2);
  expect(flat(await row(/^Otto/)).some(({ name }) => name.includes("ExpoImage"))).toBe(true);
});

/** Waits until the display thread has been handed a function of this name. */
const runs = (phone: Phone, name: RegExp) =>
  phone.until(`the worklet ${name}`, () => motion.of(phone).functionsReachedFrom(name).length > 0);

test("each look that moves hands the display thread worklets alone", async () => {
  // The bots work for longer than the test takes.
  const { phone } = await signedIn({ server: { pace: 200 } });
  for (const [bot, worklet] of [
    [/^Ada/, /^logoAvatarFrame/],
    [/^Nora/, /^liveFrame/],
    [/^Otto/, /^avatarPhotoDot/],
  ] as const) {
    await phone.press(bot);
    await send(phone, "search");
    // Of the three patterns only Ada's matches here, so the approval is given in her chat alone.
    if (bot.test("Ada")) await phone.press("Allow");
    await runs(phone, worklet);
    await phone.back();
  }
  // Asked after all three chats, so that the moving mascot, the moving figure and both kinds of
  // dots have been handed over.
  const reached = motion
    .of(phone)
    .functionsReachedFrom(/moving(Mascot|Figure)|(thinking|photo)Dots/i);
  // Shows that the search went deep enough to find a helper. Without it, an empty list would pass
  // the next check.
  expect(reached).toContainEqual(expect.stringMatching(/^avatarEase/));
  expect(reached.filter((name) => name.startsWith("no worklet"))).toEqual([]);
});

test("the web client's kit is not in the phone's bundle", () => {
  const folder = "dist/android-js/_expo/static/js/android";
  const bundle = readFileSync(`${folder}/${readdirSync(folder)[0]}`, "utf8");
  const names = ["LogoAvatar", "BotCharacter", "OrganicMotion", "OrganicClusterAvatar"];
  // Finding "LogoAvatar" proves that such names survive in the bundle, so the absence of the other
  // three means something.
  expect(names.filter((name) => bundle.includes(name))).toEqual(["LogoAvatar"]);
});
