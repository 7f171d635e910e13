import type { Locator, Page } from "@playwright/test";
import { orderFault, releaseHeld } from "#service/faults.ts";
import { expect, send, sendFirst, signUp, test } from "./app.ts";

test.use({ viewport: { width: 390, height: 844 } });
test.beforeEach(({ page, server }) => signUp(page, server));

const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true });
const row = (page: Page, name: string) =>
  button(page, new RegExp(`^${name}, .*\\d|^${name}, .*day`));
const tile = (page: Page, name: string) => button(page, new RegExp(`^${name}(, unread)?$`));
const tiles = (page: Page) => button(page, /^(Ada|Weekend|Nora|Iris)(, unread)?$/);
const sheet = (page: Page) => page.getByRole("dialog");
const field = (page: Page, name: string) => page.getByRole("textbox", { name, exact: true });

async function organize(page: Page, chat: Locator, choice: string) {
  await expect(sheet(page)).toHaveCount(0);
  await chat.click({ button: "right" });
  await sheet(page).getByRole("button", { name: choice, exact: true }).click();
}

async function centreOf(part: Locator) {
  const { x, y, width, height } = (await part.boundingBox())!;
  return { x: x + width / 2, y: y + height / 2 };
}

/** The gesture comes with a script of its own, after the first look. */
const canBeLifted = (page: Page) =>
  page.locator("[style*='touch-action: pan-y']").first().waitFor({ state: "attached" });

const isLifted = (part: Locator) =>
  expect
    .poll(() => part.evaluate((each) => each.getBoundingClientRect().width / each.clientWidth))
    .toBeGreaterThan(1.07);

test("chats are pinned, silenced and sorted into sections, also in another space", async ({
  page,
  server,
}) => {
  await organize(page, row(page, "Iris"), "Pin");
  await organize(page, tile(page, "Iris"), "Mark as Read");
  await expect(button(page, "Iris")).toBeVisible();
  await expect(button(page, "Personal")).toHaveAttribute("aria-pressed", "true");

  await orderFault(server.url, { procedure: "bots/update", status: 503 });
  await organize(page, row(page, "Nora"), "Silence notifications");
  await expect(sheet(page).getByRole("alert")).toBeVisible();
  await button(page, "Silence notifications").click();

  await organize(page, row(page, "Nora"), "New section");
  await field(page, "Section name").fill(" Office ");
  await page.keyboard.press("Enter");
  await organize(page, row(page, "Nora"), "Rename section");
  await expect(button(page, "Save section name")).toBeDisabled();
  await field(page, "Section name").fill("Work");
  await button(page, "Save section name").click();
  await organize(page, row(page, "Otto"), "Delete section");
  await button(page, "Delete").click();
  await organize(page, tile(page, "Weekend"), "Move up");
  await expect(tiles(page)).toHaveText([/Weekend/, /Ada/, /Iris/]);
  await organize(page, tile(page, "Ada"), "Archive");
  await expect(button(page, /^Archived.*3/)).toBeVisible();

  await page.reload();
  await expect(tiles(page)).toHaveText([/Weekend/, /Iris/]);
  await expect(button(page, "Collapse Home")).toHaveCount(0);
  await expect(button(page, /^Nora, .*notifications silenced/)).toBeVisible();
  await button(page, "Collapse Work").click();
  await expect(button(page, "Expand Work")).toHaveAccessibleDescription("1");
  await expect(row(page, "Nora")).toHaveCount(0);
});

test("in a wide window the menu of a chat opens at the pointer, and keys lead through it", async ({
  page,
}) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  await row(page, "Nora").hover(); // once it stands at its new place
  const { x } = await centreOf(row(page, "Nora"));
  await row(page, "Nora").click({ button: "right" });
  const first = button(page, "Pin");
  await expect(first).toBeFocused();
  const { x: left, width } = (await first.boundingBox())!;
  expect([left < x, x < left + width]).toEqual([true, true]);
  await page.keyboard.press("ArrowDown");
  await expect(button(page, "Silence notifications")).toBeFocused();
  await page.keyboard.press("Escape");
  await expect(row(page, "Nora")).toBeFocused();
});

test("a pinned tile is dragged with the mouse, and keys reach it afterwards", async ({ page }) => {
  await canBeLifted(page);
  const [from, to] = [await centreOf(tile(page, "Ada")), await centreOf(tile(page, "Weekend"))];
  await page.mouse.move(from.x, from.y);
  await page.mouse.down();
  await isLifted(tile(page, "Ada"));
  await page.mouse.move(to.x, to.y, { steps: 5 });
  await page.mouse.up();
  await expect(tiles(page)).toHaveText([/Weekend/, /Ada/]);

  await page.mouse.down(); // held without a move, it is a long press
  await isLifted(tile(page, "Ada"));
  await page.mouse.up();
  await button(page, "Cancel").click();
  await tile(page, "Ada").press("ContextMenu");
  // The sheet becomes a dialog, and hears Escape, only when it has come in.
  await expect(sheet(page).getByRole("button", { name: "Unpin" })).toBeVisible();
  await page.keyboard.press("Escape");
  await expect(sheet(page)).toHaveCount(0);
  await tile(page, "Ada").press("Enter");
  await expect(field(page, "Message Ada")).toBeVisible();
});

/** Holds the gestures of the tiles back. The returned function waits until their script runs. */
async function holdGestures(page: Page, first = "") {
  const release = Promise.withResolvers<void>();
  const start = `if (!globalThis.hasGestures) {
    globalThis.hasGestures = true;
    console.log("gestures");
    ${first}
  }`;
  await page.route("**/pinned-slot-*.js", async (route) => {
    const response = await route.fetch();
    const body = (await response.text()).replaceAll('"use strict";', `$&${start}`);
    await release.promise;
    await route.fulfill({ response, body });
  });
  return async () => {
    const running = page.waitForEvent("console", (line) => line.text() === "gestures");
    release.resolve();
    await running;
  };
}

test("a press on a pinned tile counts when its gestures arrive in the middle of it", async ({
  page,
}) => {
  const letGesturesCome = await holdGestures(page);
  await page.reload();
  await page.getByRole("button", { name: "Ada" }).hover();
  await page.mouse.down();
  await letGesturesCome();
  // Time for React to put the gestures around the tile, if that didn't wait for the release.
  await page.evaluate(async () => {
    for (let frame = 0; frame < 10; frame += 1) await new Promise(requestAnimationFrame);
  });
  await page.mouse.up();
  await expect(page.getByRole("textbox", { name: "Message Ada" })).toBeVisible();
});

test("so does a press that begins while a slow device runs that script", async ({ page }) => {
  const stall = "for (const end = Date.now() + 700; Date.now() < end; );";
  const letGesturesCome = await holdGestures(page, stall);
  await page.reload();
  const { x, y } = await centreOf(page.getByRole("button", { name: "Ada" }));
  await letGesturesCome();
  await page.mouse.click(x, y, { delay: 100 });
  await expect(page.getByRole("textbox", { name: "Message Ada" })).toBeVisible();
});

test("the list scrolls again when a load takes a tile out of the hand", async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 500 });
  await canBeLifted(page);
  await tile(page, "Ada").hover();
  await page.mouse.down();
  await isLifted(tile(page, "Ada"));
  await page.route("**/rpc/spaces/list", async (route) => {
    const response = await route.fetch();
    const body = (await response.text()).replaceAll('"pinned":true', '"pinned":false');
    await route.fulfill({ response, body });
  });
  await expect(tile(page, "Ada")).toHaveCount(0); // with the next poll
  await page.mouse.up();
  const { y } = await centreOf(row(page, "Nora"));
  await page.mouse.wheel(0, 200);
  await expect.poll(async () => (await centreOf(row(page, "Nora"))).y).toBeLessThan(y);
});

test.describe("by touch", () => {
  test.use({ hasTouch: true });

  test("a tile is dragged down and aside, and a row is held", async ({ page }) => {
    const devTools = await page.context().newCDPSession(page);
    const touch = (
      type: "touchStart" | "touchMove" | "touchEnd",
      ...touchPoints: { x: number; y: number }[]
    ) => devTools.send("Input.dispatchTouchEvent", { type, touchPoints });
    await canBeLifted(page);
    const [from, to] = [await centreOf(tile(page, "Ada")), await centreOf(tile(page, "Weekend"))];
    await touch("touchStart", from);
    await isLifted(tile(page, "Ada"));
    for (const down of [20, 40, 60]) await touch("touchMove", { x: from.x, y: from.y + down });
    for (const short of [90, 60, 30, 0])
      await touch("touchMove", { x: to.x - short, y: to.y + short / 2 });
    await touch("touchEnd");
    await expect(tiles(page)).toHaveText([/Weekend/, /Ada/]);

    await touch("touchStart", await centreOf(row(page, "Otto")));
    await sheet(page).waitFor();
    await touch("touchEnd");
    await button(page, "Someday").tap();
    await expect(sheet(page)).toHaveCount(0);
  });
});

test("a group and a space are made, and the group is changed and deleted", async ({ page }) => {
  await button(page, "Create").click();
  await button(page, "New group chat").click();
  await button(page, "Otto").click();
  await expect(button(page, "Next")).toBeDisabled();
  await button(page, "Nora").click();
  await page.keyboard.press("Backspace");
  await page.keyboard.type("trav");
  await button(page, "Milo").click();
  await button(page, "Next").click();
  await field(page, "Group name").press("Escape");
  await expect(button(page, "Remove Milo")).toBeVisible();
  await button(page, "Next").click();
  await button(page, "Skip").click();
  await expect(field(page, "Message Otto, Milo")).toBeVisible();

  await button(page, "Otto, Milo, Group settings").click();
  await field(page, "Name").fill("Garden");
  await page.getByRole("switch", { name: "Milo" }).click();
  await expect(button(page, "Save")).toBeDisabled();
  await button(page, "Show all").click();
  await page.getByRole("switch", { name: "Nora" }).click();
  await button(page, "Save").click();
  await expect(field(page, "Message Garden")).toBeVisible();
  await button(page, "Garden, Group settings").click();
  await expect(page.getByRole("switch")).toHaveCount(2);
  await expect(page.getByRole("switch", { name: "Nora" })).toBeChecked();
  await button(page, "Delete group").click();
  await button(page, "Delete").click();
  await expect(tile(page, "Ada")).toBeVisible();
  await expect(button(page, /^Garden/)).toHaveCount(0);

  await button(page, "Create").click();
  await button(page, "New private space").click();
  await field(page, "Name").fill("Club");
  await page.keyboard.press("Enter");
  await expect(button(page, "Club")).toHaveAttribute("aria-pressed", "true");
});

test("a title without room gets smaller between the header's button and the edge", async ({
  page,
}) => {
  await page.setViewportSize({ width: 200, height: 600 });
  await page.goto("/new-space");
  const title = page.getByRole("heading", { name: "New private space" });
  const fontSize = () => title.evaluate((text) => parseFloat(getComputedStyle(text).fontSize));
  await expect.poll(fontSize).toBeLessThan(17);
  const [cancel, shown] = await Promise.all([
    button(page, "Cancel").boundingBox(),
    title.boundingBox(),
  ]);
  expect(shown!.x).toBeGreaterThan(cancel!.x + cancel!.width - 20);
  expect(shown!.x + shown!.width).toBeLessThanOrEqual(200 - 16);
});

test("a new bot takes nobody out of the chat that they have opened meanwhile", async ({
  page,
  server,
}) => {
  await orderFault(server.url, { procedure: "bots/create", held: true });
  await button(page, "Create").click();
  await button(page, "New bot").click();
  const opened = page.waitForResponse("**/rpc/onboarding/start");
  await tile(page, "Ada").click();
  await expect(field(page, "Message Ada")).toBeVisible();
  await releaseHeld(server.url);
  await opened;
  await button(page, "Back").click();
  await expect(button(page, /^New Bot/)).toBeVisible();
});

test("a bot that can't be made is told of wherever the list has been scrolled to", async ({
  page,
  server,
}) => {
  await page.setViewportSize({ width: 390, height: 400 });
  await button(page, /^Archived/).scrollIntoViewIfNeeded();
  await orderFault(server.url, { procedure: "bots/create", status: 503 });
  await button(page, "Create").click();
  await button(page, "New bot").click();
  await expect(page.getByText("Could not reach the server")).toBeInViewport();
});

test("the pills lead to the unread chats of a long inbox, far below and above", async ({
  page,
}) => {
  await page.route("**/rpc/spaces/list", async (route) => {
    const reply = await (await route.fetch()).json();
    const { bots } = reply.json.current;
    const quiet = { ...bots[2], unread: false, position: 20 };
    bots.push(
      ...Array.from({ length: 60 }, (_, n) => ({
        ...quiet,
        id: `b${n}`,
        name: `Bot ${n}`,
        unread: n === 40,
      })),
    );
    await route.fulfill({ json: reply });
  });
  await page.reload();
  await button(page, "4 unread, below").click();
  const list = page
    .getByRole("main")
    .locator("div", { has: page.getByTestId("home-unread-pill-above") })
    .last();
  const gapAbove = async () =>
    (await row(page, "Bot 40").boundingBox())!.y - (await list.boundingBox())!.y;
  await expect(row(page, "Bot 40")).toBeInViewport();
  await expect.poll(gapAbove).toBe(54);
  await expect(button(page, "3 unread, below")).toBeVisible();
  await button(page, "Needs attention, above").click();
  await expect(row(page, "Milo")).toBeInViewport();
});

test("no pill points to a chat that can be seen in a window taller than the inbox", async ({
  page,
}) => {
  await page.setViewportSize({ width: 390, height: 1500 });
  await button(page, "Create").click();
  await button(page, "New bot").click();
  await field(page, "Message New Bot").waitFor();
  await page.goto("/");
  await expect(row(page, "Launch")).toBeVisible();
  await page.evaluate(async () => {
    for (let frame = 0; frame < 10; frame += 1) await new Promise(requestAnimationFrame);
  });
  await expect(page.getByTestId(/^home-unread-pill/)).toHaveCount(0);
});

test.describe("in a long chat", () => {
  test.use({ history: 400 });

  test("search opens it at a message, and far rows leave the page", async ({ page }) => {
    await button(page, "Search").click();
    await expect(field(page, "Search")).toBeFocused();
    await page.keyboard.type("question 101");
    await expect(button(page, "Ada, Message")).toHaveAccessibleDescription(/Question 101/);
    await button(page, "Ada, Message").click();
    const found = page.getByText("Question 101", { exact: true });
    await expect(found).toBeInViewport();

    const readOn = (distance: number, isThere: () => Promise<boolean>) =>
      expect
        .poll(() => page.mouse.wheel(0, distance).then(isThere), {
          intervals: [30],
        })
        .toBe(true);
    await page.getByRole("log").hover();
    await readOn(600, () => page.getByText("Question 221", { exact: true }).isVisible());
    await expect(found).toHaveCount(0);
    await readOn(-600, () => found.isVisible());
  });
});

test("search finds the chats of all spaces, also without the server", async ({ page, server }) => {
  await button(page, "Search").click();
  await field(page, "Search").fill("design");
  await button(page, "Iris, Bot").click();
  await expect(page.getByText("The bell is too thin.").last()).toBeVisible();
  await button(page, "Back").click();
  await expect(button(page, "Studio")).toHaveAttribute("aria-pressed", "true");

  await server.stop();
  await button(page, "Search").click();
  await field(page, "Search").fill("nothing like it");
  await expect(page.getByText("No results")).toBeVisible();
  await button(page, "Clear").click();
  await page.keyboard.type("week");
  await expect(button(page, /, (Bot|Group)$/)).toHaveText([/Weekend/]);
});

test("a stretch is selected and quoted, and two bots' chat is read", async ({ page, server }) => {
  await tile(page, "Ada").click();
  const message = page.getByRole("article", { name: /A lot/ });
  await message.click({ button: "right" });
  await page.getByRole("menuitem", { name: "Select text" }).click();
  await sheet(page).getByText("A lot. Write help and I'll show you.").selectText();
  await button(page, "Done").click();

  await message.click({ button: "right" });
  await page.getByRole("menuitem", { name: "Quote" }).click();
  await expect(button(page, "Quote")).toBeDisabled();
  await field(page, "Select text").press("x");
  await expect(field(page, "Select text")).toHaveValue(/^A lot.*you\.$/);
  await field(page, "Select text").press("End");
  for (let letter = 0; letter < 10; letter++) await page.keyboard.press("Shift+ArrowLeft");
  await button(page, "Quote").click();
  await expect(field(page, "Message Ada, Replying to Ada")).toBeFocused();
  await sendFirst(page, "hi");
  await expect(page.getByRole("log").getByRole("button", { name: /: .?show you\./ })).toBeVisible();

  await expect(page.getByRole("article", { name: /Hi!/ })).toBeVisible();
  await send(page, "haggle");
  await expect(page.getByRole("article", { name: /sells the bicycle/ })).toBeVisible();
  await orderFault(server.url, { procedure: "threads/messages", status: 503 });
  await button(page, "Messaged Milo").last().click();
  await button(page, "Try again").click();
  await expect(page.getByRole("heading", { name: "Ada, Milo" })).toBeVisible();
  await expect(page.getByText("Not for less than 59.").last()).toBeInViewport();
});
