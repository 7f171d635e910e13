import type { BrowserContext, Page } from "@playwright/test";
import { type Bench, slowDown, slowdown } from "./browser.ts";
import { heldBytes } from "./held-bytes.ts";
import type { Measures, Rows } from "./measure.ts";

/** Replies are shown as they are written. */
const showReplies = (context: BrowserContext) =>
  context.addInitScript(() => localStorage.setItem("secure.tovela.responseStreaming", "on"));

const list = "[role=log]";
const shownMessage = `${list} article`;
const shownChat = "[role=button], button";

const openAda = (page: Page) => page.getByRole("button", { name: "Ada" }).click();
const goBack = (page: Page) => page.getByRole("button", { name: "Back" }).click();

const write = (page: Page, text: string) =>
  page.getByRole("textbox", { name: /^Message/ }).fill(text);
const pressSend = (page: Page) => page.getByRole("button", { name: "Send" }).click();

async function send(page: Page, text: string) {
  await write(page, text);
  await pressSend(page);
}

/** From the click until the text has been painted, in milliseconds. */
export async function timeToSee(
  page: Page,
  place: string,
  text: string,
  click: () => Promise<unknown>,
): Promise<number> {
  const clock = await page.evaluateHandle(
    ([where, awaited]) => {
      const times = { clicked: 0, painted: 0 };
      const isThere = () =>
        [...document.querySelectorAll(where)].some(
          (part) => part.checkVisibility() && part.textContent.includes(awaited),
        );
      const look = () => {
        if (isThere()) setTimeout(() => (times.painted = performance.now())); // after this frame
        else requestAnimationFrame(look);
      };
      const start = () => {
        times.clicked = performance.now();
        requestAnimationFrame(look);
      };
      addEventListener("click", start, { capture: true, once: true });
      return times;
    },
    [place, text] as const,
  );
  await click();
  await page.waitForFunction((times) => times.painted > 0, clock);
  return clock.evaluate(({ clicked, painted }) => painted - clicked);
}

/** The longest time between two frames while something happens, in milliseconds. */
export async function longestFrame(page: Page, happens: () => Promise<unknown>): Promise<number> {
  const frames = await page.evaluateHandle(() => {
    const seen = { longest: 0, isOver: false };
    let last = Infinity;
    const look = (now: number) => {
      seen.longest = Math.max(seen.longest, now - last);
      last = now;
      if (!seen.isOver) requestAnimationFrame(look);
    };
    requestAnimationFrame(look);
    return seen;
  });
  await happens();
  return frames.evaluate((seen) => {
    seen.isOver = true;
    return seen.longest;
  });
}

/** Without a look at the page, which would take time from it. */
async function sendByKeys(page: Page, text: string) {
  await page.keyboard.insertText(text);
  await page.keyboard.press("Control+Enter");
}

/** One reply from its first word to its last, and the beginning of a long one. */
async function letReply(page: Page) {
  await sendByKeys(page, "markdown");
  await page.waitForTimeout(3000);
  await sendByKeys(page, "long");
  await page.waitForTimeout(4000);
}

/** At 3,000 pixels a second. */
async function read(page: Page, way: "up" | "down") {
  for (let step = 0; step < 120; step++) {
    await page.mouse.wheel(0, way === "up" ? -50 : 50);
    await page.waitForTimeout(16);
  }
}

/** Page by page and as fast as it goes, up to the thread's first message. */
async function readAll(page: Page) {
  await page.locator(list).hover();
  await page.mouse.wheel(0, -300);
  await page.locator(list).evaluate(async (box) => {
    while (!box.querySelector("article")?.textContent.endsWith("Question 1")) {
      box.scrollTop = 1;
      const top = box.querySelector<HTMLElement>("[role=button], article");
      if (top?.role === "button") top.click(); // "Load earlier messages"
      await new Promise(requestAnimationFrame);
    }
  });
}

/** From Send to the end of a reply, and into the next. */
async function framesOfReply(page: Page): Promise<number> {
  await send(page, "hi"); // what runs for the first time is slower
  await page.waitForTimeout(2500);
  const longest = await longestFrame(page, () => letReply(page));
  await page.getByRole("button", { name: "Stop" }).click();
  return longest;
}

/** Somebody who has read the whole thread, and then writes on in it. */
async function afterReadingAll(page: Page): Promise<Rows> {
  await readAll(page);
  const memory = (await heldBytes(page)) / 1_000_000;
  await slowDown(page, slowdown);
  const readingDown = await longestFrame(page, () => read(page, "down"));
  await page.getByRole("button", { name: /^Jump to latest/ }).click();
  return {
    "all 2,000 read: memory held, MB": memory,
    "all 2,000 read: longest frame reading down, ms": readingDown,
    "all 2,000 read: longest frame as a reply comes, ms": await framesOfReply(page),
  };
}

/** What the page holds on to after each reply, in bytes. */
async function memoryOfReply(page: Page): Promise<number> {
  const reply = async (count: number) => {
    for (let sent = 0; sent < count; sent++) {
      await sendByKeys(page, "markdown");
      await page.waitForTimeout(150);
    }
    await page.waitForTimeout(1000);
  };
  await page.getByRole("textbox", { name: /^Message/ }).focus();
  await reply(30); // by then the caches are filled, and old messages go as new ones come
  const before = await heldBytes(page);
  await reply(30);
  return ((await heldBytes(page)) - before) / 30;
}

const inChat = (bench: Bench, rate: number, measure: (page: Page) => Promise<number | Rows>) =>
  bench.visit({ signedIn: true, prepare: showReplies, slowdown: rate }, async (page) => {
    await page.goto("/");
    await openAda(page);
    await page.locator(shownMessage).first().waitFor();
    return measure(page);
  });

/** On home, when the code of chats has been fetched ahead. */
const onHome = (bench: Bench, measure: (page: Page) => Promise<number>) =>
  bench.visit({ signedIn: true, prepare: showReplies }, async (page) => {
    await page.goto("/");
    await page.getByRole("button", { name: "Ada" }).waitFor();
    await page.waitForTimeout(5000);
    return measure(page);
  });

/** In a new chat, since code that stands in a thread already would load the highlighter. */
async function framesOfFirstCode(bench: Bench): Promise<number> {
  const name = `Coder ${Date.now()}`;
  await bench.call("bots/create", { name });
  return onHome(bench, async (page) => {
    await page.getByRole("button", { name }).click();
    await send(page, "hi");
    await page.waitForTimeout(2500);
    await sendByKeys(page, "code");
    return longestFrame(page, () => page.waitForTimeout(3000));
  });
}

/** `lively` has a long first thread, and replies that come in 50 pieces a second. */
export function conversation(lively: Bench, quick: Bench): Measures {
  const framesReadingUp = (rate: number) => () =>
    inChat(lively, rate, async (page) => {
      await page.locator(list).hover();
      await page.waitForTimeout(2000); // until all that belongs to the opening is done
      return longestFrame(page, () => read(page, "up"));
    });

  return {
    "chat opened for the first time, ms": () =>
      onHome(lively, (page) => timeToSee(page, shownMessage, "", () => openAda(page))),
    "chat opened again, ms (full speed)": () =>
      inChat(lively, 1, async (page) => {
        await goBack(page);
        await page.waitForTimeout(500);
        return timeToSee(page, shownMessage, "", () => openAda(page));
      }),
    "back to home, ms (full speed)": () =>
      inChat(lively, 1, (page) => timeToSee(page, shownChat, "Milo", () => goBack(page))),
    "own message after Send, ms (full speed)": () =>
      inChat(lively, 1, async (page) => {
        const text = `hello at ${Date.now()}`;
        await write(page, text);
        return timeToSee(page, list, text, () => pressSend(page));
      }),
    // Before the replies, which would make the thread another one.
    "longest frame reading up, ms (full speed)": framesReadingUp(1),
    "longest frame reading up, ms": framesReadingUp(slowdown),
    "longest frame as a reply comes, ms (full speed)": () => inChat(lively, 1, framesOfReply),
    "longest frame as a reply comes, ms": () => inChat(lively, slowdown, framesOfReply),
    "all 2,000 read": () => inChat(lively, 1, afterReadingAll),
    "longest frame at the first code block, ms": () => framesOfFirstCode(lively),
    "memory kept of a reply, bytes": () => inChat(quick, 1, memoryOfReply),
  };
}
