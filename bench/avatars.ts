import type { Page } from "@playwright/test";
import { BOT_AVATAR_COLORS } from "#shared/avatars/bot-colors.ts";
import { startBench } from "./browser.ts";
import { longestFrame } from "./conversation.ts";
import type { Measures } from "./measure.ts";

const CHATS = 300;

/** The mascot, a shipped shape and a blob in turn: the looks that can move. */
function lookOf(index: number) {
  const color = BOT_AVATAR_COLORS[index % BOT_AVATAR_COLORS.length];
  if (index % 3 === 0) return { avatarSet: "tovela", color };
  return { avatarSet: "organic", color: index % 3 === 1 ? `${color}::shape_${index}` : color };
}

/** The first chats are those that work. Their bots are so slow that they never finish. */
async function inInbox(working: number, measure: (page: Page) => Promise<number>) {
  const bench = await startBench({ pace: 1000 });
  try {
    const bots = [];
    for (let index = 0; index < CHATS; index++) {
      bots.push(await bench.call("bots/create", { name: `Bot ${index}`, ...lookOf(index) }));
    }
    for (const { id } of bots.slice(0, working)) {
      await bench.call("threads/send", { botId: id, text: "hi", clientNonce: id });
    }
    return await bench.visit({ signedIn: true }, async (page) => {
      await page.goto("/");
      await page.getByRole("button", { name: /^Bot / }).first().waitFor();
      await page.waitForTimeout(8000); // until all that belongs to the start is done
      return measure(page);
    });
  } finally {
    await bench.close();
  }
}

/** Of the quietest second in five, for the inbox asks the server for news every now and then. */
async function busyTimeOfASecond(page: Page): Promise<number> {
  const devTools = await page.context().newCDPSession(page);
  await devTools.send("Performance.enable");
  async function busyMs() {
    const { metrics } = await devTools.send("Performance.getMetrics");
    return 1000 * (metrics.find(({ name }) => name === "TaskDuration")?.value ?? NaN);
  }
  const seconds = [];
  for (let second = 0; second < 5; second++) {
    const before = await busyMs();
    await page.waitForTimeout(1000);
    seconds.push((await busyMs()) - before);
  }
  return Math.min(...seconds);
}

/** Down and up again, no further than keeps the working bots in view. */
async function longestFrameScrolling(page: Page): Promise<number> {
  const dots = page.getByRole("img", { name: "Working" });
  await dots.last().evaluate((dot) => dot.scrollIntoView({ block: "end" }));
  await page.mouse.move(200, 400);
  await page.waitForTimeout(2000);
  return longestFrame(page, async () => {
    for (let step = 0; step < 120; step++) {
      await page.mouse.wheel(0, step % 20 < 10 ? 12 : -12);
      await page.waitForTimeout(16);
    }
  });
}

export const avatars: Measures = {
  "avatars: idle inbox of 300 chats, busy in a second, ms": () => inInbox(0, busyTimeOfASecond),
  "avatars: longest frame scrolling eight working bots, ms": () =>
    inInbox(8, longestFrameScrolling),
};
