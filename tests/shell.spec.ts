/*
 * Walks through the app's frame in a real browser: addresses, titles, keyboard focus, the chat
 * list beside a screen, and what a refused session does. Each test signs up first and then finds
 * things by role and accessible name, so a renamed label breaks a test as much as a lost control
 * does. The list of screens comes from the app folder on disk, which is why that folder has to be
 * readable from here.
 */
import { readdirSync } from "node:fs";
import type { Page, Response } from "@playwright/test";
import { expect, pressReturn, signInByCode, signUp, test } from "./app.ts";

/** Without a chat in their address they lead home. */
const chatRoutes = ["thread", "group-thread"];

/**
 * A locator is looked up anew at each use, so it may be asked for before the list exists and after
 * the page has changed.
 */
const chats = (page: Page) => page.getByRole("navigation", { name: "Chats" });

test("every address opens a named screen with a way back", async ({ page, server }) => {
  // Playwright does not fail a test for an error that a page throws, so they are gathered from
  // before the first load and compared at the end, each with its address.
  const errors: string[] = [];
  page.on("pageerror", (error) => errors.push(`${page.url()}: ${error.message}`));
  await signUp(page, server);

  const leadElsewhere = new Set(["index", "sign-in", "integration-setup", ...chatRoutes]);
  const app = new URL("../app/", import.meta.url);
  // A new screen is covered as soon as its file exists. "(settings)/vault.tsx" becomes "vault",
  // while "_layout.tsx" becomes "_layout" and drops out at the pattern, as does whatever keeps a
  // slash, a dot or a bracket.
  const routes = readdirSync(app, { recursive: true, encoding: "utf8" })
    .map((file) => file.replace(/^\(settings\)\//, "").replace(/\.tsx$/, ""))
    .filter((route) => /^[a-z-]+$/.test(route) && !leadElsewhere.has(route));
  for (const route of routes) {
    // As the browser's own buttons do, since loading the whole app forty times takes long.
    await page.evaluate((path) => {
      // Emptied so that the title of the screen before cannot pass for this one's.
      document.title = "";
      history.pushState(null, "", path);
      // `pushState` fires no event of its own, and without one the router would not notice the new
      // address.
      dispatchEvent(new PopStateEvent("popstate"));
    }, `/${route}`);
    // One without a title of its own would be called by its route, which has no capital.
    await expect(page, route).toHaveTitle(/^(\(\d+\) )?[A-Z].* – Velmorix$/);
    // More than one button may match, and an assertion on several elements at once would fail;
    // hence `first`.
    await expect(
      page.getByRole("button", { name: /^(Back|Cancel|Close( image)?)$/ }).first(),
    ).toBeVisible();
  }

  await page.goto("/no-such-place");
  await expect(page.getByRole("heading", { name: "Page not found" })).toBeVisible();
  await page.getByRole("button", { name: "Back" }).first().click();
  await expect(page.getByRole("button", { name: /^Milo/ })).toBeVisible();

  for (const route of chatRoutes) {
    await page.goto(`/${route}`);
    await expect(page.getByRole("button", { name: /^Milo/ })).toBeVisible();
  }
  expect(errors).toEqual([]);
});

test("every script tells the browser to compile it ahead", async ({ page, server }) => {
  const scripts: Response[] = [];
  page.on("response", (response) => {
    if (response.url().endsWith(".js")) scripts.push(response);
  });
  await signUp(page, server);
  // Without a least number the loop below would pass on an empty list.
  await expect.poll(() => scripts.length).toBeGreaterThan(5);
  for (const script of await Promise.all(scripts.map((response) => response.text()))) {
    // The hint counts at the head of a script, so the pattern is anchored there. It takes 29
    // characters with its line break, and the cut at 40 keeps a failure readable.
    expect(script.slice(0, 40)).toMatch(/^\/\/# allFunctionsCalledOnLoad\n/);
  }
});

test("the keyboard finds its place again", async ({ page, server }) => {
  await signUp(page, server);
  const milo = page.getByRole("button", { name: /^Milo/ });
  await pressReturn(milo);
  await expect(page.getByRole("main", { name: "Milo" })).toBeFocused();
  await page.goBack();
  await expect(milo).toBeFocused();

  const account = page.getByRole("button", { name: "Account" });
  await pressReturn(account);
  await expect(page.getByRole("heading", { name: "Account" })).toBeVisible();
  const remove = page.getByRole("button", { name: "Delete account" });
  await pressReturn(remove); // busy, and so without the focus, until the dialog comes
  await expect(page.getByRole("button", { name: "Send deletion code" })).toBeFocused();
  // The first Escape closes the dialog and gives the focus to the button that opened it; the
  // second leaves the account screen for the button that led there.
  await page.keyboard.press("Escape");
  await expect(remove).toBeFocused();
  await page.keyboard.press("Escape");
  await expect(account).toBeFocused();

  await pressReturn(milo);
  const actions = page.getByRole("button", { name: "Bot actions" });
  await pressReturn(actions);
  await pressReturn(page.getByRole("button", { name: "Clear conversation" }));
  await expect(page.getByRole("alertdialog").getByRole("button", { name: "Cancel" })).toBeFocused();
  await page.keyboard.press("Escape");
  // The dialog was opened from an entry under "Bot actions", yet the focus goes back to that
  // button and not to the entry.
  await expect(actions).toBeFocused();
});

test.describe("on a wide window", () => {
  test.use({ viewport: { width: 1200, height: 800 } });

  test("the edge between chats and screen can be dragged, and dragged again", async ({
    page,
    server,
  }) => {
    await signUp(page, server);
    // The list's width serves as the x of its right edge, which holds because the list begins at
    // the left of the window.
    const edge = async () => (await chats(page).boundingBox())?.width ?? 0;
    async function drag(distance: number) {
      const from = await edge();
      await page.mouse.move(from, 400);
      await page.mouse.down();
      await page.mouse.move(from + distance, 400, { steps: 10 });
      await page.mouse.up();
      return from;
    }
    const start = await edge();
    // What makes it movable comes once the chats are there.
    await expect(async () => {
      // Dragged again on each try, as a drag before the edge can be moved does nothing. Half the
      // distance is enough, measured from the width before the first try.
      await drag(100);
      expect(await edge()).toBeGreaterThan(start + 50);
    }).toPass();
    const wide = await drag(-100);
    await expect.poll(edge).toBeLessThan(wide - 50);
    const separator = page.getByRole("separator", { name: "Width of the chat list" });
    await expect(separator).toBeFocused();
    // Safari begins a selection even there, and the drag would draw it across the texts.
    const isSelecting = await separator.evaluate((element) =>
      element.dispatchEvent(new Event("selectstart", { bubbles: true, cancelable: true })),
    );
    expect(isSelecting).toBe(false);
  });

  test("a screen that fills the window leaves the chats where they were", async ({
    page,
    server,
  }) => {
    await signUp(page, server);
    await page.getByRole("button", { name: /^Ada/ }).click();
    const last = chats(page).getByRole("button", { name: /^Archived/ });
    await last.scrollIntoViewIfNeeded();
    await page.getByRole("button", { name: "Bot actions" }).click();
    await page.getByRole("button", { name: "Open computer" }).click();
    await expect(last).toBeHidden();
    await page.goBack();
    // A row scrolled out of sight still counts as visible, so the check is for the viewport: the
    // list must have kept its scroll position.
    await expect(last).toBeInViewport();
  });

  test("a session that has ended leads to the sign-in and back", async ({ page, server }) => {
    await signUp(page, server);
    await page.getByRole("button", { name: /^Milo/ }).click();
    await page.getByRole("textbox", { name: "Message Milo" }).waitFor();
    const chat = page.url();
    await page.goto("about:blank"); // the session ends while the app is closed
    // The refusal is made up in the browser; the service itself still knows the session.
    await page.route("**/rpc/**", (route) => route.fulfill({ status: 401, json: {} }));
    await page.goto(chat);
    await expect(page.getByRole("heading", { name: "Sign in to Velmorix" })).toBeVisible();
    await expect(chats(page)).toBeHidden();

    // Lifted before signing in, or the calls of the new session would be refused as well.
    await page.unroute("**/rpc/**");
    await signInByCode(page, server);
    await expect(chats(page).getByRole("button", { name: /^Milo/ })).toBeVisible();
  });
});

test("the ages in the activity list go on", async ({ page, server }) => {
  // Installed before the app loads, so that the dates and timers it uses are the ones the test can
  // move.
  await page.clock.install();
  await signUp(page, server);
  await page.getByRole("button", { name: "Activity" }).click();
  const run = page.getByRole("button", { name: "Milo, Needs input" });
  await expect(run).toContainText("just now");
  // Five minutes, written as minutes and seconds. The row must change from its own timer, without
  // a reload.
  await page.clock.fastForward("05:00");
  await expect(run).toContainText(/\dm ago/);
});
