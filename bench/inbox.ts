/*
 * Measures an account with 300 bots in two ways, by opening the search and by scrolling the list.
 * Both rows go through one helper, which starts a bench of its own, fills it, lets the page settle
 * and then takes the measurement. The bench is closed even when a step fails.
 */
import type { Page } from "@playwright/test";
import { slowdown, startBench } from "./browser.ts";
import { longestFrame, timeToSee } from "./conversation.ts";
import type { Measures } from "./measure.ts";

const CHATS = 300;

async function inLargeInbox(rate: number, measure: (page: Page) => Promise<number>) {
  const bench = await startBench();
  try {
    for (let index = 0; index < CHATS; index++) {
      await bench.call("bots/create", { name: `Bot ${index}`, title: "Research" });
    }
    return await bench.visit({ signedIn: true, slowdown: rate }, async (page) => {
      await page.goto("/");
      await page.getByRole("button", { name: /^Bot / }).first().waitFor();
      await page.waitForTimeout(6000); // until all that belongs to the start is done
      return measure(page);
    });
  } finally {
    await bench.close();
  }
}

/** At 3,000 pixels a second, through rows that have never been rendered and back. */
async function scrollDownAndUp(page: Page) {
  await page.mouse.move(200, 400);
  // Steps 0 to 239 ask for 12,000 pixels down, the last 120 for 6,000 back up. With 50 pixels in
  // each 16 ms wait, that comes to roughly the speed named above.
  for (let step = 0; step < 360; step++) {
    await page.mouse.wheel(0, step < 240 ? 50 : -50);
    await page.waitForTimeout(16);
  }
}

export const inbox: Measures = {
  "inbox of 300 chats: search ready to type, ms (full speed)": () =>
    inLargeInbox(1, (page) =>
      timeToSee(page, "input:focus", "", () =>
        page.getByRole("button", { name: "Search", exact: true }).click(),
      ),
    ),
  "inbox of 300 chats: longest frame scrolling, ms": () =>
    inLargeInbox(slowdown, (page) => longestFrame(page, () => scrollDownAndUp(page))),
};
