/*
 * Measures how smoothly the model picker filters 500 models while someone types. The catalog is
 * made up here and handed to the page in place of the server's answer, so the list has the same
 * length and labels in each run. The frames are watched only once the picker is open, focused and
 * at rest.
 */
import type { BrowserContext, Page } from "@playwright/test";
import type { ModelCatalogEntry } from "#contract/models/catalog.ts";
import type { Bench } from "./browser.ts";
import { longestFrame } from "./conversation.ts";
import type { Measures } from "./measure.ts";

const vendors = ["North", "South", "East", "West", "Middle"];
const sizes = ["Large", "Swift", "Mini", "Coder"];

/**
 * Vendors change every 100 entries and sizes with each one: index 0 is "North: Large 0", which the
 * visit waits for, and index 203 is "East: Coder 203".
 */
const catalog = Array.from({ length: 500 }, (_, index): ModelCatalogEntry => ({
  provider: "example",
  providerName: "Example Models",
  billing: "",
  id: `model-${index}`,
  label: `${vendors[Math.floor(index / 100)]}: ${sizes[index % sizes.length]} ${index}`,
}));

const offerCatalog = (context: BrowserContext) =>
  context.route("**/rpc/models/forRole", (route) => route.fulfill({ json: { json: catalog } }));

/** Types as fast as a practised person, and takes it back, so that the list shrinks and grows. */
async function search(page: Page) {
  for (const text of ["coder 4", "west"]) {
    await page.keyboard.type(text, { delay: 120 });
    await page.waitForTimeout(400);
    // One Backspace for each typed character empties the field, so "west" starts from the full
    // list again.
    for (let left = text.length; left > 0; left--) {
      await page.keyboard.press("Backspace", { delay: 120 });
    }
  }
  await page.waitForTimeout(400);
}

export const modelPicker = (bench: Bench): Measures => ({
  "picker of 500 models: longest frame while typing, ms": () =>
    bench.visit({ signedIn: true, prepare: offerCatalog }, async (page) => {
      await page.goto("/models");
      await page.getByRole("button", { name: "Add fallback" }).first().click();
      await page.getByRole("button", { name: /^North: Large 0/ }).waitFor();
      await page.getByRole("textbox", { name: "Search" }).focus();
      await page.waitForTimeout(1500); // until all that belongs to the opening is done
      return longestFrame(page, () => search(page));
    }),
});
