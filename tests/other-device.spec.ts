import type { Page } from "@playwright/test";
import { expect, sendFirst, signInByCode, signUp, test } from "./app.ts";

const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true });
const field = (page: Page, name: string) => page.getByRole("textbox", { name, exact: true });

test("what another device does to an open chat shows at once", async ({
  page,
  server,
  browser,
  baseURL,
}) => {
  await signUp(page, server);
  await button(page, "Ada").click();
  await sendFirst(page, "hi");
  await expect(page.getByRole("article", { name: /Hi! Write help/ })).toBeVisible();
  await field(page, "Message Ada").fill("half a thought");

  const context = await browser.newContext({ baseURL, viewport: { width: 390, height: 844 } });
  const other = await context.newPage();
  await other.goto("/");
  await signInByCode(other, server);
  await button(other, /^Ada/).click();
  await button(other, "Ada, Chat settings").click();
  await button(other, "Edit name").click();
  await field(other, "Name").fill("Grace");
  await field(other, "Name").press("Enter");
  await expect(button(page, "Grace, Chat settings")).toBeVisible();
  await expect(field(page, "Message Grace")).toHaveValue("half a thought");

  await button(other, "Back").click();
  await button(other, "Bot actions").click();
  await other.getByText("Delete…").click();
  await button(other, "Keep memories").click();
  await expect(page.getByRole("alert")).toContainText("This chat was deleted.");
  await expect(page.getByRole("alert")).toContainText("half a thought");
  await expect(page.getByRole("textbox")).toHaveCount(0);
  await expect(button(page, "Copy")).toBeVisible();
  await context.close();
});

test("whose session is ended elsewhere comes to the sign-in, and leaves nothing on the page", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await button(page, "Ada").click();
  await sendFirst(page, "hi");
  await expect(page.locator("[aria-live]", { hasText: "Ada: Hi! Write help" })).toBeAttached();
  const token = await page.evaluate(() => localStorage.getItem("secure.velmorix.session_token"));
  const headers = { authorization: `Bearer ${token}` };
  await page.request.post("/api/auth/sign-out", { headers, data: {} });
  await page.getByRole("heading", { name: "Sign in to Velmorix" }).waitFor();
  expect(await page.locator("body").textContent()).not.toContain("Write help");
});
