/*
 * Serves the avatar-kit page from a Vite server started for the test and drives it in the browser.
 * The overridden page fixture starts the server, opens the page and hands it over; what follows
 * its use call is the teardown. Each test therefore begins with a poke count of zero.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test as base } from "@playwright/test";
import { createViteServer } from "vitest/node";

/** The kit is no part of the app, so it gets a page of its own: avatar-kit/page.tsx. */
const test = base.extend({
  async page({ page }, use) {
    // A cache directory for each server keeps tests that run in parallel from writing to the same
    // one.
    const cacheDir = mkdtempSync(join(tmpdir(), "kit-"));
    const vite = await createViteServer({
      root: join(import.meta.dirname, "avatar-kit"),
      configFile: false,
      cacheDir,
      logLevel: "error",
      oxc: { jsx: { runtime: "automatic" } },
      server: { host: "127.0.0.1", port: 0, watch: null, hmr: false },
    });
    // With port 0 the system picks a free port, so resolvedUrls holds the address only once the
    // server listens.
    await vite.listen();
    await page.goto(vite.resolvedUrls!.local[0]!);
    await use(page);
    await vite.close();
    rmSync(cacheDir, { recursive: true, force: true });
  },
});

test("the stage lives without a render, takes pokes, and turns into another bot", async ({
  page,
}) => {
  const stage = page.getByRole("region", { name: "Stage" });
  const part = (name: string) => stage.locator(`[data-part=${name}]`);
  // A part without a box counts as 0 wide, which lets a poll go on until it appears.
  const width = (name: string) => async () => (await part(name).boundingBox())?.width ?? 0;
  await expect.poll(width("body"), "the seed bursts into a cloud").toBeGreaterThan(150);
  await expect.poll(width("eyes")).toBeGreaterThan(30);
  // The body has grown by now, yet the Profiler has marked one render, so the motion doesn't go
  // through React. This must come before the click, because a poke changes the page's state.
  expect(await page.evaluate(() => performance.getEntriesByName("stage rendered").length)).toBe(1);
  await expect(part("glow")).toHaveCSS("background-image", /rgba\(0, 170, 255, 0\.25\)/);
  expect(await width("stem")()).toBe(0);

  await stage.locator("svg").click();
  await expect(page.getByRole("status")).toHaveText("1 pokes");
  await page.getByRole("button", { name: "Pumpkin" }).click();
  await expect(part("body")).toHaveAttribute("fill", "#FF7A00");
  await expect.poll(width("stem")).toBeGreaterThan(15);
});

test("characters glance until motion is reduced, and share no ids", async ({ page }) => {
  await expect(page.locator("[data-character]")).toHaveCount(12);
  const ids = await page.locator("defs [id]").evaluateAll((all) => all.map(({ id }) => id));
  // Twelve characters with five ids each make 60; one shared id would leave 59.
  expect(new Set(ids).size).toBe(12 * 5);
  const pupil = page.locator("[data-character=bear] circle").first();
  const place = () => pupil.evaluate((circle) => circle.getBoundingClientRect().x);
  await expect.poll(place).not.toBe(await place());
  await page.emulateMedia({ reducedMotion: "reduce" });
  await expect(page.locator("animateTransform")).toHaveCount(0);
});

test("only a pokeable avatar takes a click, and a group shows its first three", async ({
  page,
}) => {
  const shapes = page.getByRole("region", { name: "Shapes" }).locator("svg");
  // This click must count for nothing: only the shape at index 0 is pokeable, so the status would
  // read 2 otherwise.
  await shapes.nth(1).click();
  await shapes.nth(0).click();
  await expect(page.getByRole("status")).toHaveText("1 pokes");
  await expect(page.getByRole("region", { name: "Group" }).locator("svg > g")).toHaveCount(3);
});
