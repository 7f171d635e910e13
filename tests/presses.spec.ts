import type { Page } from "@playwright/test";
import { expect, pressGuarded, send, sendFirst, signUp, test } from "./app.ts";

const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true }).last();
const field = (page: Page, name: string | RegExp) => page.getByLabel(name, { exact: true }).last();

/**
 * As when a small window before the app has been closed by the first half of a double click, or of a
 * double press on Return: the second goes to the button. True if it rests then and keeps the focus.
 */
const pressFromOutside = (page: Page, name: string) =>
  button(page, name).evaluate(async (element: HTMLElement) => {
    element.focus();
    window.dispatchEvent(new Event("focus"));
    await new Promise((resolve) => setTimeout(resolve));
    element.dispatchEvent(new MouseEvent("click", { bubbles: true, detail: 1 }));
    element.click(); // as keys do
    return element.matches("[aria-disabled=true]") && element === document.activeElement;
  });

test.beforeEach(({ page, server }) => signUp(page, server));

const ask = async (page: Page, word: string) => {
  await button(page, /^Ada/).click();
  await sendFirst(page, word);
};
const source = "https://code.example.com/example/plugins#notebook";

for (const [name, open] of Object.entries<(page: Page) => Promise<unknown>>({
  async Allow(page) {
    await button(page, /^Ada/).click();
    await send(page, "hi");
  },
  "Allow once": (page) => ask(page, "approve"),
  Apply: (page) => ask(page, "instructions"),
  Approve: (page) => ask(page, "mcp"),
  "Authorize Calendar": (page) => ask(page, "connect"),
  "A harbour at dusk, example.com": (page) => ask(page, "remote"),
  async Save(page) {
    await ask(page, "login");
    await pressGuarded(button(page, "Continue"));
    await field(page, "Username").fill("ada");
    await field(page, "Password").fill("hunter2");
  },
  Connect: (page) => page.goto(`/plugin?${new URLSearchParams({ source })}`),
  "Add skills": (page) => page.goto(`/plugin?${new URLSearchParams({ source })}`),
  "Add Calendar": (page) => page.goto("/integrations"),
  async "Verify and add"(page) {
    await page.goto("/add-integration?kind=mcp");
    await page.getByRole("textbox").last().fill("https://example.com/mcp");
  },
  "Connect Example Wallet": (page) => page.goto("/wallet"),
})) {
  test(`"${name}" takes no press that was meant for another window`, async ({ page }) => {
    await open(page);
    await expect(button(page, name)).toBeEnabled();
    const changes = /answer|allow|approve|install|begin|connect$|harbour/;
    const calls: string[] = [];
    page.on("request", (request) => changes.test(request.url()) && calls.push(request.url()));
    expect(await pressFromOutside(page, name)).toBe(true);
    await expect(button(page, name)).toBeEnabled();
    expect(calls).toEqual([]);
    const call = page.waitForRequest(changes);
    await page.keyboard.press("Enter");
    await call;
  });
}

test("any other button takes the first click into a window", async ({ page }) => {
  await pressFromOutside(page, "Account");
  await expect(page).toHaveURL(/account/);
});

test("a double click on Edit opens the proposed instructions, and does nothing more", async ({
  page,
}) => {
  await ask(page, "instructions");
  await expect(button(page, "Edit")).toBeEnabled();
  await button(page, "Edit").dblclick();
  await expect(field(page, "Instructions")).toBeVisible();
  await expect(button(page, "Apply")).toBeEnabled();
  await expect(field(page, "Instructions")).toBeVisible();
});
