/*
 * Checks that the avatars move while a bot works and that the app asks for no animation frames
 * when nothing needs to move. Two probes run inside the page: one watches for style changes under
 * an element, the other counts calls of requestAnimationFrame. Both return functions, so that
 * expect.poll can measure again until the app has settled. The slow pace set for the whole file
 * keeps a bot at work while a test looks at it.
 */
import type { Locator, Page } from "@playwright/test";
import { expect, sendFirst, signUp, test } from "./app.ts";

// The bots think for longer than a test takes.
test.use({ pace: 200 });

/**
 * Matches the start of the name only, since a button's accessible name may go on after the bot's.
 */
const chat = (page: Page, name: string) =>
  page.getByRole("button", { name: new RegExp(`^${name}`) });
const mascot = 'img[src^="data:image/svg"]';

/** Whether anything in it is given a new style within twenty frames. */
const moves = (place: Locator) => () =>
  place.evaluate(async (element) => {
    let hasMoved = false;
    const observer = new MutationObserver(() => (hasMoved = true));
    // An attributeFilter turns on the watching of attributes by itself. Added nodes or changed
    // text don't count as movement.
    observer.observe(element, { subtree: true, attributeFilter: ["style"] });
    // These frames are asked for by the probe itself, so it must not run at the same time as
    // framesAskedFor, which would count them.
    for (let frame = 0; frame < 20; frame++) await new Promise(requestAnimationFrame);
    observer.disconnect();
    return hasMoved;
  });

/** How often the app asks for a frame in half a second. */
const framesAskedFor = (page: Page) => () =>
  page.evaluate(async () => {
    const real = window.requestAnimationFrame;
    let count = 0;
    // Replaced for half a second only. A loop that asks again in every frame counts about 30 at 60
    // frames a second, while an app at rest counts 0.
    window.requestAnimationFrame = (callback) => {
      count += 1;
      // The real handle is passed on, so that cancelAnimationFrame still works for the app
      // meanwhile.
      return real(callback);
    };
    await new Promise((resolve) => setTimeout(resolve, 500));
    window.requestAnimationFrame = real;
    return count;
  });

/**
 * Starts from the inbox and leaves the chat open, with the bot still at work when it returns.
 */
async function setToWork(page: Page, name: string) {
  await chat(page, name).click();
  await sendFirst(page, "hi");
  const footer = page.getByLabel(`${name} is working`);
  await footer.waitFor();
  return footer;
}

test("every bot has its look, and an inbox at rest asks for no frame", async ({ page, server }) => {
  await signUp(page, server);
  await expect(chat(page, "Ada").locator(mascot)).toHaveJSProperty("complete", true);
  // A broken image is complete too, but its natural width is 0.
  await expect(chat(page, "Ada").locator(mascot)).not.toHaveJSProperty("naturalWidth", 0);
  await expect(chat(page, "Nora").locator('svg[viewBox="-15 -15 259 259"]')).toBeVisible();
  await expect(chat(page, "Otto").locator('img[src^="data:image/jpeg"]')).toBeVisible();
  await expect(chat(page, "Milo").locator('svg[viewBox="0 0 200 200"]')).toBeVisible();
  await expect.poll(framesAskedFor(page)).toBe(0);
});

for (const name of ["Ada", "Nora"]) {
  test(`${name} moves at work, but not where nobody looks`, async ({ page, server }) => {
    await signUp(page, server);
    const footer = await setToWork(page, name);
    await expect.poll(moves(footer)).toBe(true);
    await page.getByRole("button", { name: "Back" }).click();
    await expect.poll(moves(chat(page, name))).toBe(true);
    await expect.poll(framesAskedFor(page)).toBeGreaterThan(0);

    // Otto's chat now covers the inbox while the other bot is still working, so any frame asked
    // for would be spent on a row that nobody sees.
    await chat(page, "Otto").click();
    await expect.poll(framesAskedFor(page), "while the inbox is covered").toBe(0);
    await page.getByRole("button", { name: "Back" }).click();
    await expect.poll(moves(chat(page, name))).toBe(true);

    await page.emulateMedia({ reducedMotion: "reduce" });
    await expect.poll(framesAskedFor(page), "under reduced motion").toBe(0);
  });
}

test.describe("with bots that think fast", () => {
  // Overrides the file's pace within this group, because here the bot has to get as far as its
  // question.
  test.use({ pace: 0.2 });

  test("a mascot that waits for an answer asks for no frame", async ({ page, server }) => {
    await signUp(page, server);
    await chat(page, "Ada").click();
    await sendFirst(page, "approve");
    await page.getByRole("button", { name: "Allow once" }).waitFor();
    await page.getByRole("button", { name: "Back" }).click();
    await expect(chat(page, "Ada")).toBeVisible();
    await expect.poll(framesAskedFor(page)).toBe(0);
  });
});

test("without the script that moves it, a working bot stands still", async ({ page, server }) => {
  await page.route("**/moving-mascot-*.js", (route) => route.abort());
  await signUp(page, server);
  // Listening starts before the bot is set to work; a request that failed earlier than the wait
  // would be missed.
  const failure = page.waitForEvent("requestfailed", (request) =>
    request.url().includes("moving-"),
  );
  const footer = await setToWork(page, "Ada");
  await failure;
  await expect.poll(framesAskedFor(page)).toBe(0);
  await expect(footer.locator(mascot)).toBeVisible();
});

test("a tap makes a working bot spin", async ({ page, server }) => {
  await signUp(page, server);
  const footer = await setToWork(page, "Nora");
  await expect.poll(moves(footer)).toBe(true);
  // No clip turns so far against the clock.
  const spin = await footer.evaluateHandle((element) => {
    // The object stays in the page and the test holds a handle to it, so a spin is remembered even
    // if it is over before anyone asks.
    const seen = { hasSpun: false };
    // Matches turns that begin with -2 or -3 and have at least three digits: rotate(-215) counts,
    // rotate(-90) doesn't.
    const look = () => (seen.hasSpun ||= /rotate\(-[23]\d\d/.test(element.innerHTML));
    new MutationObserver(look).observe(element, { subtree: true, attributeFilter: ["style"] });
    return seen;
  });
  // The tap is repeated, since a clip that turns the other way can cancel one spin out.
  await expect(async () => {
    // Playwright's own click would wait for the avatar to stand still.
    await footer.locator("svg").first().dispatchEvent("click");
    // Gives up after two seconds, so that toPass can tap again instead of waiting out the whole
    // test on one tap.
    await page.waitForFunction((seen) => seen.hasSpun, spin, { timeout: 2000 });
  }).toPass();
});
