import type { Page } from "@playwright/test";
import { sunset } from "#service/agent/media.ts";
import { orderFault, releaseHeld } from "#service/faults.ts";
import {
  expect,
  holdRequests,
  pressReturn,
  send,
  sendFirst,
  signUp,
  test,
  type TestServer,
} from "./app.ts";
import { scriptSpeech, withMicrophone } from "./audio.ts";

test.use(withMicrophone);

const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true });
const composer = (page: Page) => page.getByRole("textbox", { name: /^Message/ });

/** Call before the page opens. Returns a function that asks for all that was announced. */
async function noteAnnouncements(page: Page) {
  await page.addInitScript(() => {
    const said = Object.assign(globalThis, { said: [] as string[] }).said;
    new MutationObserver((changes) => {
      for (const { target, type } of changes) {
        if (type === "childList" && target instanceof HTMLElement && target.ariaLive === "polite") {
          said.push(target.textContent);
        }
      }
    }).observe(document, { childList: true, subtree: true });
  });
  return () => page.evaluate(() => (globalThis as typeof globalThis & { said?: string[] }).said);
}

async function chatWithAda(page: Page, server: TestServer) {
  await signUp(page, server);
  await button(page, /^Ada/).click();
  await sendFirst(page, "hi");
  await page.getByRole("article", { name: "Hi! Write help" }).waitFor();
}

test("the composer has the focus when an attachment or a reply is taken away", async ({
  page,
  server,
}) => {
  await chatWithAda(page, server);
  await pressReturn(button(page, "Attach file"));
  const chooser = page.waitForEvent("filechooser");
  await pressReturn(page.getByRole("menuitem", { name: "File" }));
  await (await chooser).setFiles({ name: "a.png", mimeType: "image/png", buffer: sunset() });
  await pressReturn(button(page, "Remove a.png"));
  await expect(composer(page)).toBeFocused();

  await pressReturn(page.getByRole("article", { name: "Hi! Write help" }));
  await pressReturn(page.getByRole("menuitem", { name: "Reply" }));
  await pressReturn(button(page, "Cancel reply"));
  await expect(composer(page)).toBeFocused();
});

test("a chat that is pinned takes the focus along", async ({ page, server }) => {
  await signUp(page, server);
  for (const change of ["Pin", "Unpin"]) {
    await button(page, /^Nora/).press("ContextMenu");
    await page
      .getByRole("dialog")
      .getByRole("button", { name: change, exact: true })
      .press("Enter");
    await expect(page.getByRole("dialog")).toHaveCount(0);
    await expect(button(page, /^Nora/)).toBeFocused({ timeout: 4000 }); // a disabled button has 5000
  }
});

test("the button that leads to an unread chat takes one there", async ({ page, server }) => {
  await page.setViewportSize({ width: 390, height: 420 });
  await signUp(page, server);
  await pressReturn(button(page, /attention, below$/));
  await expect(page.locator(":focus")).toHaveAccessibleName(/unread/);
  await expect(page.locator(":focus")).toBeInViewport();
});

async function writeNewKey(page: Page, server: TestServer) {
  await signUp(page, server);
  await page.goto("/models");
  await page
    .getByRole("group", { name: "Providers" })
    .getByRole("button", { name: /^Example/ })
    .press("Enter");
  await page.getByLabel("API key", { exact: true }).fill("sk-another-key");
}

test("a key that was replaced leaves the focus in its field", async ({ page, server }) => {
  await writeNewKey(page, server);
  await pressReturn(button(page, "Replace API key"));
  await expect(page.getByLabel("API key", { exact: true })).toBeFocused();
});

test.describe("on a phone", () => {
  test.use({ hasTouch: true, isMobile: true });

  test("a key that was replaced doesn't bring up the keyboard again", async ({ page, server }) => {
    await writeNewKey(page, server);
    await button(page, "Replace API key").tap();
    await expect(page.locator(":focus")).toHaveRole("button");
    const key = page.getByLabel("API key", { exact: true });
    await key.fill("sk-yet-another-key");
    await pressReturn(key);
    await expect(key).not.toBeFocused();
  });
});

test("a button has the focus back after its work, however long that takes", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await page.clock.install();
  await page.goto("/new-space");
  await page.getByRole("textbox", { name: "Name" }).fill("Garden");
  await orderFault(server.url, { procedure: "spaces/create", held: true, status: 503 });
  await pressReturn(button(page, "Create space"));
  await expect(button(page, "Creating…")).toBeDisabled();
  await page.clock.runFor(9000);
  await releaseHeld(server.url);
  await expect(button(page, "Create space")).toBeFocused();
});

test("a call is a region that takes the focus when it begins", async ({ page, server }) => {
  await scriptSpeech(page);
  await signUp(page, server);
  await button(page, /^Ada/).click();
  await pressReturn(button(page, "Call"));
  await pressReturn(button(page, /^This device/));
  await expect(button(page, "Hear a sample")).toBeEnabled();
  await page.goBack();
  await pressReturn(button(page, "Call"));
  const call = page.getByRole("region", { name: "Call" });
  await expect(call.getByRole("button", { name: "On a call with Ada" })).toBeFocused();
  await pressReturn(button(page, "Mute"));
  await expect(button(page, "Unmute")).toBeFocused();
  await expect(button(page, "Unmute")).not.toHaveAttribute("aria-pressed");
  await pressReturn(button(page, "Hang up"));
  await expect(button(page, "Call")).toBeFocused();
});

test("a computer that is left by Escape gives the focus back", async ({ page, server }) => {
  await chatWithAda(page, server);
  await pressReturn(button(page, "Bot actions"));
  await expect(button(page, "Open computer").last()).toBeFocused();
  await pressReturn(button(page, "Open computer").last());
  await expect(page.frameLocator("iframe").locator("time")).not.toBeEmpty();
  await pressReturn(button(page, "Take control"));
  await page.getByRole("dialog", { name: "Team Computer" }).waitFor();
  await page.keyboard.press("Escape");
  await expect(page.getByRole("dialog")).toHaveCount(0);
  await expect(page.getByRole("main").locator(":focus")).toHaveRole("button");
});

test("the menu of a bot opens on its first entry, and gives the focus back", async ({
  page,
  server,
}) => {
  await chatWithAda(page, server);
  await pressReturn(button(page, "Bot actions"));
  await expect(page.getByRole("dialog").getByRole("button").first()).toBeFocused();
  await page.keyboard.press("Escape");
  await expect(button(page, "Bot actions")).toBeFocused();
});

test("arrow keys change the width of the chat list, also for the next visit", async ({
  page,
  server,
}) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  await signUp(page, server);
  const edge = page.getByRole("separator", { name: "Width of the chat list" });
  const width = async () => Number(await edge.getAttribute("aria-valuenow"));
  const before = await width();
  await edge.press("ArrowLeft");
  await edge.press("ArrowLeft");
  await expect.poll(width).toBe(before - 32);
  await edge.press("Home");
  await expect.poll(width).toBe(240);
  const pane = await page.getByRole("navigation", { name: "Chats" }).boundingBox();
  expect(pane?.width).toBeLessThan(before - 32);
  await page.reload();
  await expect.poll(width).toBe(240);
});

test("headings lead through the inbox, settings and languages", async ({ page, server }) => {
  await signUp(page, server);
  const heading = (name: string, level: number) =>
    expect(page.getByRole("heading", { name, level, exact: true })).toBeVisible();
  await heading("Personal", 2);
  await heading("Home", 3);
  await page.goto("/models");
  await heading("Providers", 2);
  await page.goto("/language");
  await expect(page.locator("[lang=de]")).toHaveText(/Deutsch/);
});

test("what is on or chosen can be told in forced colours", async ({ page, server }) => {
  await page.emulateMedia({ forcedColors: "active" });
  await signUp(page, server);
  await page.goto("/voice");
  const sounds = page.getByRole("switch", { name: "Call sounds" });
  const look = () => sounds.evaluate((each) => getComputedStyle(each).backgroundColor);
  const on = await look();
  const edge = await button(page, "Connect").evaluate((each) => getComputedStyle(each, "::before"));
  expect(edge.borderTopStyle).toBe("solid");
  await pressReturn(sounds);
  await expect(sounds).toHaveAttribute("aria-checked", "false");
  expect(await look()).not.toBe(on);
});

test("what a search or an @ has found is said", async ({ page, server }) => {
  const said = await noteAnnouncements(page);
  await signUp(page, server);
  await pressReturn(button(page, "Search"));
  await page.getByRole("textbox", { name: "Search" }).fill("Nora");
  await expect.poll(said).toContainEqual(expect.stringMatching(/^Results: \d+$/));
  await page.goBack();
  await button(page, /^Weekend/).click();
  await composer(page).pressSequentially("@");
  await expect.poll(said).toContainEqual(expect.stringMatching(/^Suggestions: \d+$/));
});

test("what a call speaks isn't said by the screen reader as well", async ({ page, server }) => {
  const said = await noteAnnouncements(page);
  const bySender = async () => (await said())?.filter((text) => text.startsWith("Ada: "));
  const speech = await scriptSpeech(page);
  await signUp(page, server);
  await button(page, /^Ada/).click();
  await button(page, "Call").click();
  await button(page, /^This device/).click();
  await expect(button(page, "Hear a sample")).toBeEnabled();
  await page.goBack();
  await button(page, "Call").click();
  for (const [spoken, answer] of [
    [/Ada here/, "good morning"],
    [/^Hi! Write help/, "bye"],
    [/^Goodbye/, ""],
  ] as const) {
    await expect.poll(speech.lastSpoken).toMatch(spoken);
    await speech.finishSpeech();
    if (answer === "bye") {
      await send(page, "by hand"); // the call leaves the answer to this to the screen reader
      await expect.poll(bySender).toEqual([expect.stringContaining("by hand")]);
    }
    if (answer) await speech.say(answer);
    if (answer === "good morning") await button(page, "Allow").click();
  }
  await expect(button(page, "Hang up")).toBeHidden();
  await send(page, "one more thing");
  const answers = ["by hand", "one more thing"].map((text) => expect.stringContaining(text));
  await expect.poll(bySender).toEqual(answers);
});

test("the way back leads to a pinned chat, also when it was drawn anew meanwhile", async ({
  page,
  server,
}) => {
  // A tile is drawn anew when the script comes with which it can be moved.
  const letGesturesCome = await holdRequests(page, "**/pinned-slot-*.js");
  await signUp(page, server);
  const tile = await button(page, "Ada").elementHandle();
  await pressReturn(button(page, "Ada"));
  await composer(page).waitFor();
  letGesturesCome();
  await expect.poll(() => tile?.evaluate((element) => element.isConnected)).toBe(false);
  await pressReturn(button(page, "Back"));
  await expect(button(page, "Ada")).toBeFocused();
});

test("the bots above the artifacts are one stop for Tab, and the arrow keys lead to all of them", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await page.route("**/rpc/bots/list", async (route) => {
    const { json } = await (await route.fetch()).json();
    const more = Array.from({ length: 80 }, (_, at) => ({
      ...json[0],
      id: `${at}`,
      name: `B${at}`,
    }));
    await route.fulfill({ json: { json: more } });
  });
  await page.goto("/artifacts");
  await button(page, "B0").waitFor();
  await expect(button(page, "B79")).toHaveCount(0);
  await page.getByRole("textbox", { name: "Search artifacts…" }).press("Tab");
  await expect(button(page, "All bots")).toBeFocused();
  await page.keyboard.press("Tab");
  await expect(button(page, /^Lisbon budget/)).toBeFocused();
  await page.keyboard.press("Shift+Tab");
  for (let at = 0; at < 80; at += 1) {
    await button(page, `B${at}`).waitFor(); // drawn as far as one has come
    await page.keyboard.press("ArrowRight");
  }
  await page.keyboard.press("Enter");
  await expect(page.getByText("No artifacts yet")).toBeVisible();
  await expect(button(page, "B79")).toBeFocused();
});
