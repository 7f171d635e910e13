import type { Locator, Page } from "@playwright/test";
import { expect, sendFirst, signUp, test } from "./app.ts";

/** The message tables that the page has fetched, by the names of their scripts. */
const loadedTables = (page: Page) =>
  page.evaluate(() =>
    performance
      .getEntriesByType("resource")
      .flatMap(({ name }) => /\/(de|ja|nl|ru|zh-cn|zh-tw)-\w+\.js$/.exec(name)?.[1] ?? []),
  );

/** Notes every text that is ever rendered, even for one frame. Answers with a way to read them. */
async function watchTexts(page: Page) {
  const seen: string[] = [];
  await page.exposeFunction("sawText", (text: string) => void seen.push(text));
  await page.addInitScript(`
    new MutationObserver(() => sawText(document.getElementById("root")?.textContent ?? ""))
      .observe(document, { subtree: true, childList: true, characterData: true });
  `);
  return () => seen.join("\n");
}

/** Where its letters start. The element may be as wide as the row. */
const startOf = (text: Locator) =>
  text.evaluate((element) => {
    const letters = document.createRange();
    letters.selectNodeContents(element);
    return Math.round(letters.getBoundingClientRect().left);
  });

test("who reads English loads no table", async ({ page }) => {
  await page.goto("/");
  await expect(page.getByRole("heading", { name: "Sign up for Velmorix" })).toBeVisible();
  expect(await loadedTables(page)).toEqual([]);
});

test("a chosen language reaches the screens that are open, and the next start", async ({
  page,
  server,
}) => {
  await page.setViewportSize({ width: 1100, height: 800 });
  await signUp(page, server);
  await page.getByRole("button", { name: /^Milo/ }).click();
  await expect(page.getByRole("textbox", { name: "Message Milo" })).toBeVisible();
  await page.getByRole("button", { name: "Account" }).click();
  await page.getByRole("button", { name: /^Language/ }).click();
  await page.getByRole("button", { name: "日本語" }).click();
  await expect(page.getByRole("heading", { name: "言語" })).toBeVisible();
  await page.goBack();
  await page.goBack();
  await expect(page.getByRole("textbox", { name: "Miloにメッセージ" })).toBeVisible();
  await expect(page.getByText("未分類")).toBeVisible();
  await expect(page.getByText(/曜日$/).first()).toBeVisible();

  const seen = await watchTexts(page);
  await page.reload();
  await expect.poll(seen).toContain("未分類");
  expect(seen()).not.toContain("Unassigned");
  expect(await loadedTables(page)).toEqual(["ja"]);
});

test("a name in Arabic starts where the texts around it do", async ({ page, server }) => {
  async function rename(name: string) {
    await page.getByRole("button", { name: "Edit name" }).click();
    await page.getByRole("textbox", { name: "Name" }).fill(name);
    await page.getByRole("button", { name: "Save" }).click();
    await expect(page.getByRole("button", { name: "Save" })).toBeHidden();
  }
  await signUp(page, server);
  await page.getByRole("button", { name: "Account" }).click();
  await rename("ليلى");
  const email = await startOf(page.getByText("ada@example.com"));
  expect(await startOf(page.getByText("ليلى"))).toBe(email);

  await page.goto("/");
  await page.getByRole("button", { name: "Ada" }).click();
  await page.getByRole("button", { name: "Ada, Chat settings" }).click();
  await rename("سارة");
  await page.goto("/");
  await page.getByRole("button", { name: /^Weekend/ }).click();
  const message = page.getByRole("article", { name: "We are all here." });
  const text = await startOf(message.getByText("We are all here."));
  expect(await startOf(message.getByText("سارة"))).toBe(text);
});

test("a comment in Arabic starts where the code around it does", async ({ page, server }) => {
  await signUp(page, server);
  await page.getByRole("button", { name: /^Ada/ }).click();
  await sendFirst(page, `Look:\n\`\`\`\n# سارة\nshort\n${"word ".repeat(60)}\n\`\`\`\n`);
  const answer = page.getByRole("article", { name: /You said/ });
  const code = await startOf(answer.getByText("short", { exact: true }));
  expect(await startOf(answer.getByText("# سارة"))).toBe(code);
});

test.describe("on a device set to German", () => {
  test.use({ locale: "de-AT" });

  test("the first screen is German, and so is a second tab", async ({ context, page }) => {
    const seen = await watchTexts(page);
    await page.goto("/");
    await expect.poll(seen).toContain("Bei Velmorix registrieren");
    expect(seen()).not.toContain("Sign up");
    expect(await loadedTables(page)).toEqual(["de"]);
    await expect(page.locator("html")).toHaveAttribute("lang", "de");

    const second = await context.newPage();
    const seenThere = await watchTexts(second);
    await second.goto("/");
    await expect.poll(seenThere).toContain("Velmorix ist in einem anderen Tab geöffnet");
    expect(seenThere()).not.toContain("another tab");
  });

  test("the app starts in English when the table can't be fetched", async ({ page }) => {
    await page.route(/\/de-\w+\.js$/, (route) => route.abort());
    await page.goto("/");
    await expect(page.getByRole("heading", { name: "Sign up for Velmorix" })).toBeVisible();
  });
});
