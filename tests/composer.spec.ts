import type { Locator, Page } from "@playwright/test";
import { expect, signUp, test } from "./app.ts";

const field = (page: Page) => page.getByRole("textbox", { name: /^Message/ });
const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });

async function boxOf(element: Locator) {
  const box = await element.boundingBox();
  if (!box) throw new Error("Nothing to see");
  return { ...box, right: box.x + box.width, bottom: box.y + box.height };
}

for (const [width, height] of [
  [390, 500],
  [844, 220],
] as const) {
  test.describe(`in a window of ${width} by ${height}`, () => {
    test.use({ viewport: { width, height } });

    test("a list takes the room between the header and the field", async ({ page, server }) => {
      await signUp(page, server);
      await page.getByRole("button", { name: "Ada" }).click();
      await page.getByRole("article", { name: "What can you do?" }).click({ button: "right" });
      await page.getByRole("menuitem", { name: "Reply" }).click();
      await field(page).fill("one\ntwo\nthree\nfour\n@");
      await expect(page.getByRole("option", { name: "@Ada" })).toBeInViewport({ ratio: 0.8 });
      await expect(field(page)).toBeInViewport({ ratio: 1 });
      await expect(button(page, "Send")).toBeInViewport({ ratio: 1 });
      const header = await boxOf(button(page, "Bot actions"));
      const list = await boxOf(page.getByRole("listbox"));
      expect(list.y).toBeGreaterThan(header.bottom);
      expect(list.bottom).toBeLessThan((await boxOf(field(page))).y);
      await field(page).press("Escape");
      await expect(button(page, "Cancel reply")).toBeVisible();
    });
  });
}

test.describe("in a wide window", () => {
  test.use({ viewport: { width: 1400, height: 900 } });

  test("a menu opens beside its button", async ({ page, server }) => {
    await signUp(page, server);
    await page.getByRole("button", { name: "Ada" }).click();
    async function expectBeside(name: string, entry: string) {
      const opener = await boxOf(button(page, name));
      await button(page, name).click();
      const first = await boxOf(button(page, entry));
      expect(Math.abs(first.y - opener.bottom), name).toBeLessThan(100);
      expect(Math.max(first.x - opener.right, opener.x - first.right), name).toBeLessThan(40);
    }
    await expectBeside("Create", "New bot");
    await page.keyboard.press("Escape");
    await expectBeside("Bot actions", "Profile");
  });
});
