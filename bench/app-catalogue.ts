import type { BrowserContext, Page } from "@playwright/test";
import type { ConnectionCatalogItem } from "#contract/tools/connections.ts";
import { exampleApps } from "#service/integrations/example-apps.ts";
import type { Bench } from "./browser.ts";
import { longestFrame } from "./conversation.ts";
import type { Measures } from "./measure.ts";

const catalog = Array.from({ length: 7 }, () => exampleApps)
  .flat()
  .slice(0, 500)
  .map(({ slug, name, logo }, index): ConnectionCatalogItem => ({
    connectorId: "composio",
    slug: `${slug}${index}`,
    name: `${name} ${index}`,
    logo,
    connected: false,
    noAuth: false,
  }));

const offerCatalog = (context: BrowserContext) =>
  context.route("**/rpc/connections/catalog", (route) =>
    route.fulfill({ json: { json: catalog } }),
  );

/** Types as fast as a practised person, and takes it back, so that the list shrinks and grows. */
async function search(page: Page) {
  for (const text of ["maple sh", "notes"]) {
    await page.keyboard.type(text, { delay: 120 });
    await page.waitForTimeout(400);
    for (let left = text.length; left > 0; left--) {
      await page.keyboard.press("Backspace", { delay: 120 });
    }
    await page.waitForTimeout(1000);
  }
}

export const appCatalogue = (bench: Bench): Measures => ({
  "catalogue of 500 apps: longest frame while typing, ms": () =>
    bench.visit({ signedIn: true, prepare: offerCatalog }, async (page) => {
      await page.goto("/integrations");
      await page.getByRole("button", { name: "Add Gmail 0" }).waitFor();
      await page.getByRole("textbox", { name: "Search apps" }).focus();
      await page.waitForTimeout(1500); // until all that belongs to the opening is done
      return longestFrame(page, () => search(page));
    }),
});
