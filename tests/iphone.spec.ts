import type { Locator, Page } from "@playwright/test";
import { expect, send, sendFirst, signUp, type TestServer, test } from "./app.ts";

// What Safari does on iPhones and Chromium doesn't, made up as well as it can be.

const composer = (page: Page) => page.getByRole("textbox", { name: /^Message/ });
const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name });
const greeting = (page: Page) => page.getByRole("article", { name: "Hi! Write help" });

async function chatWithAda(page: Page, server: TestServer) {
  await signUp(page, server);
  await button(page, /^Ada/).click();
  await sendFirst(page, "hi");
  await greeting(page).waitFor();
}

/** It lies over the page, which is moved up by its height. */
const raiseKeyboard = (page: Page, height: number) =>
  page.evaluate((covered) => {
    const below = document.createElement("div");
    below.style.cssText = `position: absolute; top: 100%; width: 1px; height: ${covered}px`;
    document.body.append(below);
    scrollTo(0, covered);
    Object.defineProperty(visualViewport, "height", {
      value: innerHeight - covered,
      configurable: true,
    });
    visualViewport?.dispatchEvent(new Event("resize"));
  }, height);

const lowerKeyboard = (page: Page) =>
  page.evaluate(() => {
    Reflect.deleteProperty(visualViewport!, "height");
    visualViewport?.dispatchEvent(new Event("resize"));
  });

const topOf = async (part: Locator) => (await part.boundingBox())!.y;

async function bottomOf(part: Locator) {
  const { y, height } = (await part.boundingBox())!;
  return y + height;
}

test.describe("in a long chat", () => {
  test.use({ history: 30 });

  test("the app stands above the keyboard, with its header and the newest message", async ({
    page,
    server,
  }) => {
    const newest = page.getByRole("article").last();
    await signUp(page, server);
    await button(page, /^Ada/).click();
    await composer(page).focus();
    await expect(newest).toBeInViewport({ ratio: 1 });
    await raiseKeyboard(page, 336);
    await expect.poll(() => bottomOf(composer(page))).toBeLessThan(844 - 336);
    await expect(button(page, "Back")).toBeInViewport({ ratio: 1 });
    await expect(newest).toBeInViewport({ ratio: 1 });

    const attach = button(page, "Attach file");
    await attach.click();
    const menu = page.getByRole("menu");
    await menu.waitFor();
    await lowerKeyboard(page); // as the focus has left the field
    await expect.poll(() => bottomOf(composer(page))).toBeGreaterThan(844 - 100);
    const gap = async () => (await topOf(attach)) - (await bottomOf(menu));
    await expect.poll(gap).toBeCloseTo(4, 0);
  });
});

test("for a field of a dialog, the page stays where the browser has moved it", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await page.goto("/account");
  await button(page, "Edit name").click();
  await page.getByRole("textbox", { name: "Name" }).focus();
  await raiseKeyboard(page, 336);
  expect(await page.evaluate(() => scrollY)).toBe(336);
});

test("the keyboard leaves the pressed line of a long field in sight", async ({ page, server }) => {
  await signUp(page, server);
  await button(page, /^Ada/).click();
  await button(page, "Ada, Chat settings").click();
  const instructions = page.getByRole("textbox", { name: "Instructions" });
  await instructions.fill("Answer in rhymes.\n".repeat(40));
  await instructions.evaluate((field) => field.scrollIntoView({ block: "end" }));
  const pressed = 700;
  await page.mouse.click(200, pressed);
  const above = pressed - (await topOf(instructions));
  await raiseKeyboard(page, 336);
  const line = (await topOf(instructions)) + above;
  expect(line).toBeGreaterThan(0);
  expect(line).toBeLessThan(844 - 336);
});

test.describe("under a finger", () => {
  test.use({ hasTouch: true });

  test("what is written into the field of a card can be selected", async ({ page, server }) => {
    await chatWithAda(page, server);
    await send(page, "ask");
    const answer = page.getByRole("textbox", { name: "Answer" });
    await answer.fill("Oslo");
    await answer.press("ControlOrMeta+a");
    await page.keyboard.type("Rome");
    await expect(answer).toHaveValue("Rome");
  });

  test("only the sheet for it lets text be selected, as a message has its menu", async ({
    page,
    server,
  }) => {
    const selection = () => page.evaluate(() => String(getSelection()).trim());
    await chatWithAda(page, server);
    await greeting(page)
      .getByText("Hi! Write")
      .dblclick({ position: { x: 5, y: 10 } });
    expect(await selection()).toBe("");
    await greeting(page).click({ button: "right" });
    await page.getByRole("menuitem", { name: "Select text" }).click();
    await page
      .getByRole("dialog")
      .getByText("Hi! Write")
      .dblclick({ position: { x: 5, y: 10 } });
    expect(await selection()).toBe("Hi");
  });
});

test("a press outside closes a menu that the browser leaves open", async ({ page, server }) => {
  await signUp(page, server);
  await button(page, /^Ada/).click();
  await button(page, "Attach file").click();
  const menu = page.getByRole("menu");
  await menu.waitFor();
  await composer(page).dispatchEvent("touchend"); // the browser itself only heeds what a person presses
  await expect(menu).toBeHidden();
});

test("the app starts without the newest functions of browsers", async ({ page, server }) => {
  await page.addInitScript(() => {
    Reflect.deleteProperty(Element.prototype, "checkVisibility");
    Reflect.deleteProperty(URL, "parse");
  });
  await signUp(page, server);
  await button(page, /^Ada/).click();
  await composer(page).waitFor();
});
