/*
 * Drives the account screens in a real browser, from sign-up to deletion, against a server of the
 * tests' own. Settings are changed through the visible controls and then looked for again after a
 * reload, in an open chat or in what the browser has stored. Faults ordered from the server
 * refuse, delay or hold back answers, so that failures and late rows can be seen. Two tests also
 * count layout shifts, through an observer that runs in the page and leaves its entries in the
 * global `moved`.
 */
import type { Page } from "@playwright/test";
import { orderFault, releaseHeld } from "#service/faults.ts";
import {
  everythingStored,
  expect,
  pressGuarded,
  send,
  sendFirst,
  signInByCode,
  signUp,
  signUpByHand,
  test,
} from "./app.ts";

/**
 * Playwright ignores `exact` when the name is a regular expression, so those match by their
 * pattern alone.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true });
const press = (page: Page, name: string | RegExp) => pressGuarded(button(page, name));
/**
 * Looks inside the menu, since the same words may also stand on the page behind it.
 */
const choose = (page: Page, name: string) =>
  page.getByRole("menu").getByText(name, { exact: true }).click();

test("what is chosen on the account screen shows at once and is there after a reload", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await press(page, "Account");
  await press(page, "Edit name");
  await page.getByRole("textbox", { name: "Name" }).fill("Ada Lovelace");
  await press(page, "Save");
  await expect(page.getByText("Ada Lovelace")).toBeVisible();
  await press(page, "Dark");
  await press(page, "Advanced");
  await page.getByRole("switch", { name: "Stream replies" }).click();
  await press(page, "Approvals");
  await choose(page, "Never ask");
  await expect(button(page, "Approvals")).toBeEnabled();

  // Ordered before the choice is made, so that saving "Auto" is what gets refused. After the
  // reload, the setting must still be "Never ask".
  await orderFault(server.url, { procedure: "autoReview/set", status: 403, message: "Not here" });
  await button(page, "Approvals").press("Enter");
  await choose(page, "Auto");
  await expect(page.getByText("Could not save that preference")).toBeVisible();
  await press(page, "OK");

  // Loads a new document, so nothing kept in the old page's memory can make the checks below pass.
  await page.goto("/account?focus=usage");
  await expect(page.getByText("example-large")).toBeVisible();
  await expect(page.getByText("Ada Lovelace")).toBeVisible();
  await expect(button(page, "Approvals")).toHaveAccessibleDescription("Never ask");
  await expect(button(page, "Dark")).toHaveAttribute("aria-pressed", "true");
  await press(page, "Advanced");
  await expect(page.getByRole("switch", { name: "Stream replies" })).toBeChecked();

  await press(page, /^Rules/);
  await press(page, /^Web search/);
  await choose(page, "Block");
  await expect(button(page, /^Web search/)).toContainText("Block");
  await press(page, "Back");
  await press(page, /^Language/);
  await press(page, "Deutsch");
  // The button's name has changed with the language, which shows that the switch took effect
  // without a reload.
  await press(page, "Zurück");
  await expect(button(page, "Abmelden")).toBeVisible();
});

test("a long address breaks within its row", async ({ page, server }) => {
  await page.setViewportSize({ width: 320, height: 700 });
  // 67 characters without a space, which can't fit in one line of a narrow screen unless the
  // address may break.
  const email = `${"ada.lovelace.".repeat(4)}ada@example.com`;
  await signUp(page, server, email);
  await press(page, "Account");
  const address = await page.getByText(email).first().boundingBox();
  // The right edge must lie before 288, so the text neither runs off the screen nor up to its
  // edge.
  expect(address!.x + address!.width).toBeLessThan(320 - 32);
});

declare global {
  // It has to be `var`: a global `let` or `const` doesn't become a property of globalThis.
  var moved: PerformanceEntry[];
}

/** In the page. */
function watchMoves() {
  globalThis.moved = [];
  const observer = new PerformanceObserver((list) => void moved.push(...list.getEntries()));
  // Shifts soon after a press are kept too, as the entries aren't filtered by hadRecentInput.
  observer.observe({ type: "layout-shift" });
}

const countMoves = (page: Page) =>
  page.evaluate(async () => {
    // The observer reports after the fact, so a few frames pass before the count. Each promise is
    // resolved by the next frame.
    for (let frame = 0; frame < 5; frame += 1) await new Promise(requestAnimationFrame);
    return moved.length;
  });

test("rows keep their places while others load, and when one comes back to them", async ({
  page,
  server,
}) => {
  await page.setViewportSize({ width: 390, height: 1500 }); // only what is in sight counts
  await signUpByHand(page, server);
  // The observer lives as long as this document. From here on the test moves by presses, because a
  // page load would discard both it and its list.
  await page.evaluate(watchMoves);
  await press(page, "Account");
  await expect(button(page, "Approvals")).toBeEnabled();
  // The delay gives the screen time to show itself before its last rows are filled in.
  await orderFault(server.url, { procedure: "models/role", times: 2, delay: 300 });
  await press(page, /^Models/);
  await expect(button(page, /^Example Models/)).toBeVisible();
  await expect(button(page, /^House Mini/)).toBeVisible();
  await press(page, "Back");
  await press(page, /^Integrations/);
  await expect(page.getByRole("heading", { name: "Productivity" })).toBeVisible();
  await press(page, "Back");
  await expect(button(page, "Approvals")).toBeInViewport();
  expect(await countMoves(page)).toBe(0);
});

test("nothing moves after a start, in the inbox or on a page whose answers come late", async ({
  page,
  server,
}) => {
  await page.setViewportSize({ width: 390, height: 1500 });
  await signUp(page, server);
  // Runs in each new document before the page's own scripts, so shifts during the start are
  // caught. The list starts empty at every load, and each count below covers one page.
  await page.addInitScript(watchMoves);
  await page.reload();
  // 75 hours are three days and three hours. Counting back from now keeps the expected weekday
  // right on whichever day the test runs.
  const ottosTime = new Date(Date.now() - 75 * 3_600_000);
  await expect(
    page.getByText(ottosTime.toLocaleDateString("en-US", { weekday: "long" })).first(),
  ).toBeVisible();
  expect(await countMoves(page)).toBe(0);

  await orderFault(server.url, { procedure: "autoReview/get", held: true });
  await orderFault(server.url, { procedure: "bots/listArchived", held: true, times: 4 });
  await page.goto("/account");
  // This row must be there before the answers are released. Otherwise they could arrive before
  // anything is drawn, and there would be nothing for them to push aside.
  await expect(button(page, /^Language/)).toBeVisible();
  await releaseHeld(server.url);
  await expect(button(page, /^Rules/)).toBeVisible();
  await expect(button(page, /^Archived/)).toBeVisible();
  expect(await countMoves(page)).toBe(0);

  await orderFault(server.url, { procedure: "models/role", held: true, times: 2 });
  await page.goto("/models");
  await expect(page.getByText("Main model")).toBeVisible();
  await releaseHeld(server.url);
  await expect(button(page, /^House Mini/)).toBeVisible();
  expect(await countMoves(page)).toBe(0);
});

test("theme, pictures, language and streaming change the chat that is open", async ({
  page,
  server,
}) => {
  await page.setViewportSize({ width: 1400, height: 900 });
  const fetched: string[] = [];
  // Notes each request for a web picture and answers it from a local file, so the test needs no
  // network.
  await page.route("https://example.com/**", (route) => {
    fetched.push(route.request().url());
    return route.fulfill({ path: "service/example-photo.jpg" });
  });
  await signUp(page, server);
  await page.getByRole("button", { name: "Ada" }).first().click();
  await sendFirst(page, "remote");
  const reply = page.getByText(/^This picture lies on another site/).last();
  // Waits until the message is drawn. Before that, the picture would be missing from `fetched`
  // whatever the setting.
  await expect(button(page, /^A harbour at dusk/)).toBeVisible();
  const color = () => reply.evaluate((element) => getComputedStyle(element).color);
  const lightColor = await color();
  expect(fetched).not.toContain("https://example.com/harbour.png");

  await press(page, "Account");
  await press(page, "Dark");
  await press(page, "Advanced");
  await page.getByRole("switch", { name: "Stream replies" }).click();
  await page.getByRole("switch", { name: "Load web images automatically" }).click();
  await press(page, "Back");
  // Reads the same reply again without a reload, so the theme has to reach the chat that is
  // already open.
  await expect.poll(color).not.toBe(lightColor);
  await expect.poll(() => fetched).toContain("https://example.com/harbour.png");
  await send(page, "long");
  // Catches the reply half-way. A reply that came in one piece would show "Part 24" together with
  // "Part 2", and this would wait in vain.
  await page.waitForFunction(() => {
    const shown = document.body.innerText;
    return shown.includes("Part 2") && !shown.includes("Part 24");
  });

  await press(page, "Account");
  await press(page, /^Language/);
  await press(page, "Deutsch");
  await press(page, "Zurück");
  await press(page, "Zurück");
  await expect(page.getByRole("textbox", { name: /^Nachricht/ })).toBeVisible();
});

test("a wallet is linked by a code, and screens without their parameters say so", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await press(page, "Account");
  await press(page, "Wallet");
  // Begins to listen before the press and isn't awaited yet, or the new tab could open unnoticed.
  const opened = page.context().waitForEvent("page");
  await press(page, "Connect Example Wallet");
  await expect(page.getByText(/^\w{4}-\w{4}$/)).toBeVisible();
  // Nothing is entered in the new tab: the first page has to find out by itself that the wallet is
  // linked.
  await (await opened).close();
  await press(page, "Disconnect");
  // The page has a button of this name too, so the search is kept to the dialog.
  await page.getByRole("alertdialog").getByRole("button", { name: "Disconnect" }).click();
  await expect(button(page, "Connect Example Wallet")).toBeVisible();
});

test("an archived bot of another space is read, and one of this space restored", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await press(page, /^Archived/);
  await button(page, "Vera").hover();
  // A long press: the button stays down until the menu is there, where a click would let go at
  // once.
  await page.mouse.down();
  await page.getByRole("menu").waitFor();
  await page.mouse.up();
  await choose(page, "Restore");
  await expect(button(page, "Vera")).toBeHidden();
  await press(page, "Hugo");
  await expect(page.getByText("60 of them asked for a demo")).toBeVisible();
  await press(page, "Restore");
  await expect(page.getByRole("textbox", { name: /^Message/ })).toBeVisible();
  // Both bots have been restored by now, one from the menu and one from its chat, so the list must
  // be empty.
  await page.goto("/archived-bots");
  await expect(page.getByText("No archived chats")).toBeVisible();
});

for (const [shape, width] of [
  ["narrow", 390],
  ["wide", 1400],
] as const) {
  // The shape is part of the title because Playwright refuses two tests with the same title in a
  // file.
  test(`signing out leaves nothing behind, and deleting leads to the sign-up: ${shape}`, async ({
    page,
    server,
  }) => {
    await page.setViewportSize({ width, height: 900 });
    await signUpByHand(page, server);
    await page.getByRole("button", { name: "Ada" }).first().click();
    await sendFirst(page, "My private thought");
    const stored = () => everythingStored(page);
    // Proves that the message does get stored. Without this, its absence after signing out would
    // mean nothing.
    await expect.poll(stored).toContain("My private thought");

    await page.goto("/account");
    await press(page, "Sign out");
    await expect(page).toHaveURL(/sign-in\?mode=in$/);
    // Polls, since the clearing may still be under way when the address changes. A single match of
    // any of these words keeps it waiting.
    await expect
      .poll(stored)
      .not.toMatch(/private thought|ada@example|Milo|session_token|last_bot/);
    // Somebody else signs in with the same browser, and must see their own address rather than the
    // last person's.
    await signInByCode(page, server, "eve@example.com");
    await press(page, "Account");
    await expect(button(page, "Edit name")).toContainText("eve@example.com");

    await press(page, "Delete account");
    await press(page, "Send deletion code");
    const code = page.getByRole("textbox", { name: "Deletion code" });
    await code.fill("wrong");
    await press(page, "Delete");
    await expect(page.getByRole("alert")).toHaveText("Invalid code");
    // The newest mail holds the deletion code, as earlier ones may be for signing in. The spaces
    // around it must do no harm.
    await code.fill(` ${server.mails.at(-1)?.text} `);
    await press(page, "Delete");
    await expect(page.getByRole("textbox", { name: "Email" })).toBeVisible();
    // Deletion ends at the plain address, while signing out above ends at the one with `mode=in`.
    await expect(page).toHaveURL(/sign-in$/);
  });
}

test.describe("on a managed deployment", () => {
  // Applies to the tests of this group alone.
  test.use({ managed: true });

  test("a newcomer is asked a few questions, and sees no usage", async ({ page, server }) => {
    await page.goto("/");
    await signInByCode(page, server);
    await press(page, "How will you use Velmorix?");
    await choose(page, "Work");
    await press(page, "How big is your team?");
    await choose(page, "200+");
    await page.getByPlaceholder("Optional").fill(" Travel ");
    // Set up before the press, or the request could be gone before anyone waits for it.
    const sent = page.waitForRequest(/signupSurvey/);
    await press(page, "Continue");
    // What is sent differs from what is shown: "200+" goes out as "201+", "Work" in lower case,
    // and the reason without its spaces.
    const answers = { reason: "Travel", use: "work", teamSize: "201+" };
    expect((await sent).postDataJSON()).toEqual({ json: answers });

    await press(page, "Account");
    // Waits for the screen to be filled, since toBeHidden also passes while nothing is drawn yet.
    await expect(button(page, "Edit name")).toBeEnabled();
    await expect(page.getByText("Usage", { exact: true })).toBeHidden();
  });
});
