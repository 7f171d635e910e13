import type { Page } from "@playwright/test";
import { expect, send, sendFirst, signUp, test } from "./app.ts";

const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true }).last();
const field = (page: Page, name: string | RegExp) => page.getByLabel(name, { exact: true }).last();

/** A mouse presses the middle of it, whether or not it takes the press. */
async function hit(page: Page, name: string) {
  const { x, y, width, height } = (await button(page, name).boundingBox())!;
  await page.mouse.click(x + width / 2, y + height / 2);
}

/** As when a small window before the app has been closed by the first half of a double click. */
const comeToFront = (page: Page) => page.evaluate(() => window.dispatchEvent(new Event("focus")));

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
  async Save(page) {
    await ask(page, "login");
    await button(page, "Continue").click();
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
    await button(page, name).focus();
    const calls: string[] = [];
    page.on("request", (request) => calls.push(new URL(request.url()).pathname));
    await comeToFront(page);
    await hit(page, name);
    await page.keyboard.press("Enter");
    await expect(button(page, name)).toBeDisabled();
    await expect(button(page, name)).toBeFocused();
    await expect(button(page, name)).toBeEnabled();
    expect(
      calls.filter((path) => /answer|allow|approve|install|begin|connect$/.test(path)),
    ).toEqual([]);
    const call = page.waitForRequest(/answer|allow|approve|install|begin|connect$/);
    await page.keyboard.press("Enter");
    await call;
  });
}

test("any other button takes the first click into a window", async ({ page }) => {
  await comeToFront(page);
  await hit(page, "Account");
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
