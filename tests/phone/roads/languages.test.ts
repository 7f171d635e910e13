/*
 * Checks which language the interface takes: the phone's at the start and on each return to the
 * app, or the one chosen in the account, which is stored. The first two tests run offline, so
 * their texts can't come from a server.
 */
import { expect, test } from "vitest";
import { signedIn } from "../app.ts";
import { system } from "../fakes/system.ts";
import { switchOn } from "../phone.ts";

test("a phone set to Hong Kong's Chinese starts in Traditional Chinese, without a network", async () => {
  const phone = switchOn({ language: "zh-Hant-HK", isOffline: true });
  // Accepts the heading for signing in as well as the one for signing up. Both are in traditional
  // characters.
  await phone.sees(/^(登入|註冊) Velmorix/);
});

test("the phone's language is changed while the app is away", async () => {
  const phone = switchOn({ isOffline: true });
  await phone.sees("Sign up for Velmorix");
  const device = system.of(phone);
  device.moveTo("background");
  // The change is made in the background, so the app can only pick it up on its return. The
  // Austrian variant gets the German texts.
  device.language = "de-AT";
  device.moveTo("active");
  await phone.sees("Bei Velmorix registrieren");
  device.language = "ar"; // read from right to left, but the interface isn't in it
  device.moveTo("active");
  await phone.sees("Sign up for Velmorix");
  expect(device.isRightToLeft()).toBe(false);
});

test("a chosen language reaches home at once, and is there after the app was killed", async () => {
  const { phone } = await signedIn();
  await phone.press("Account");
  await phone.press(/^Language/);
  await phone.press("Русский");
  await phone.sees("Язык");
  await phone.back();
  await phone.back();
  await phone.sees(/Без раздела/);
  await switchOn(phone.kill()).sees(/Без раздела/);
});
