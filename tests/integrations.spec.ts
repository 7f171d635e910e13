import type { Page } from "@playwright/test";
import { orderFault, releaseHeld } from "#service/faults.ts";
import { expect, pressGuarded, signUp, test } from "./app.ts";

const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true }).last();

async function openFromAccount(page: Page, screen: string) {
  await button(page, "Account").click();
  await button(page, screen).click();
}

async function openComposer(page: Page) {
  await page.goto("/");
  await page.getByRole("button", { name: "Ada" }).click();
  await page.getByRole("article").first().waitFor();
  return page.getByRole("textbox", { name: /^Message/ });
}

test("an app is found, added, renamed, mentioned and removed", async ({ page, server }) => {
  await signUp(page, server);
  await openFromAccount(page, "Integrations");
  await expect(page.getByText("Not in the plugin catalog")).toBeVisible();
  await expect(button(page, "Add Reed Tasks")).toBeVisible(); // the last of the first page
  await expect(button(page, "Add Wishlist")).toBeHidden();
  await page.getByRole("textbox", { name: "Search apps" }).fill("wish");
  const signIn = page.context().waitForEvent("page");
  await pressGuarded(button(page, "Add Wishlist"));
  await expect((await signIn).getByRole("heading")).toHaveText("Sign in to Wishlist");
  await (await signIn).close();
  await button(page, "Added").click();
  await expect(page.getByText("Wishlist search item")).toBeVisible();
  const label = page.getByRole("textbox", { name: "Account label" });
  await label.fill(" Presents ");
  await page.keyboard.press("Enter");
  await expect(button(page, "Remove Presents")).toBeVisible();
  await expect(label).toHaveValue("Presents");

  await (await openComposer(page)).pressSequentially("@Pres");
  await expect(page.getByRole("option", { name: /Presents/ })).toBeVisible();

  // The saved copy stands there before the server answers.
  await orderFault(server.url, { procedure: "connections/catalog", status: 503, times: 2 });
  await page.goto("/integrations?app=composio:wishlist");
  await expect(page.getByRole("alert")).toHaveText("Could not reach the server");
  await button(page, "Uninstall").click();
  await page.getByRole("textbox", { name: "Search apps" }).fill("wish");
  await expect(button(page, "Add Wishlist")).toBeVisible();
});

test("an app that is added above an open chat can be mentioned there", async ({ page, server }) => {
  await page.setViewportSize({ width: 1280, height: 800 });
  await signUp(page, server);
  const composer = await openComposer(page);
  await composer.fill("@Wish");
  await expect(page.getByRole("option", { name: /Wishlist/ })).toBeVisible();
  await composer.clear();

  await openFromAccount(page, "Integrations");
  await page.getByRole("textbox", { name: "Search apps" }).fill("daily");
  await pressGuarded(button(page, "Add Daily News"));
  await expect(button(page, "Added")).toBeVisible();
  await page.goBack();
  await expect(page).toHaveURL(/\/account/);
  await page.goBack();
  await composer.fill("@Daily");
  await expect(page.getByRole("option", { name: /Daily News/ })).toBeVisible();
});

test("a plugin is previewed, installed in part, signed in to and removed", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await openComposer(page);
  await page.goto("/integrations");
  await button(page, "View all").click();
  await button(page, "Notebook").click();
  await expect(page.getByText("Not added: Local sync", { exact: true })).toBeVisible();
  await pressGuarded(button(page, "Connect"));
  await expect(button(page, "Available in")).toBeVisible();
  await expect(button(page, "Add skills")).toBeEnabled();

  const pages = page.getByRole("group", { name: "Pages" });
  await pressGuarded(pages.getByRole("button", { name: "Use in this bot" }));
  await expect(pages.getByText("In this bot", { exact: true })).toBeVisible();
  const signIn = page.context().waitForEvent("page");
  await pressGuarded(pages.getByRole("button", { name: "Sign in" }));
  await expect((await signIn).getByRole("heading")).toHaveText("Sign in to Notebook: Pages");
  await page.reload();
  await expect(pages.getByRole("img", { name: "Connected" })).toBeVisible();

  await button(page, "Remove").click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Remove" }).click();
  await expect(button(page, "Connect")).toBeEnabled();
  await expect(button(page, "Available in")).toBeHidden();
});

test("a plugin that stands for an app connects it, and leads to its accounts", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await page.goto("/integrations");
  await button(page, "Calendar").click();
  await pressGuarded(button(page, "Connect"));
  await expect(page.getByRole("img", { name: "Connected" })).toBeVisible();
  await button(page, "Added").click();
  await expect(page.getByRole("textbox", { name: "Account label" })).toHaveValue("Calendar");
  await page.goBack();
  await expect(page).toHaveURL(/\/integrations$/);
  await expect(button(page, "Added")).toBeVisible();
});

test("a custom source is added by its address, and a failed removal is told", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await page.goto("/integrations");
  const openForm = async () => {
    await button(page, "Add custom").click();
    await page.getByRole("menuitem", { name: "OpenAPI" }).click();
  };
  await openForm();
  await page.getByRole("textbox", { name: "Display name" }).fill("Garden API");
  const address = page.getByRole("textbox", { name: /openapi\.json/ });
  await address.fill("garden");
  await pressGuarded(button(page, "Verify and add"));
  await expect(page.getByRole("alert")).toHaveText("Enter an http or https address.");
  await address.fill("https://example.com/garden");
  await page.keyboard.press("Enter");

  await orderFault(server.url, { procedure: "capabilities/remove", status: 503 });
  await button(page, "Remove Garden API").click();
  await expect(page.getByRole("alert")).toHaveText("Could not reach the server");
  await button(page, "Remove Garden API").click();
  await expect(page.getByText("Garden API")).toBeHidden();

  // The answer for a form that was cancelled leaves the next one alone.
  await orderFault(server.url, { procedure: "capabilities/install", held: true });
  await openForm();
  await address.fill("https://example.com/late");
  const answer = page.waitForResponse("**/capabilities/install");
  await pressGuarded(button(page, "Verify and add"));
  await button(page, "Cancel").click();
  await openForm();
  await address.fill("https://example.com/next");
  await releaseHeld(server.url);
  await (await answer).finished();
  await expect(address).toHaveValue("https://example.com/next");
  await page.goBack();
  await expect(button(page, "Remove Custom connector")).toBeVisible();
});

test("a skill is written, offered after a slash, changed and deleted", async ({ page, server }) => {
  await signUp(page, server);
  await openFromAccount(page, "Skills");
  await button(page, "New skill").click();
  const editor = page.getByRole("textbox", { name: "SKILL.md" });
  await editor.fill("Water the plants.");
  await button(page, "Save").click();
  await expect(page.getByRole("alert")).toContainText("must start with YAML frontmatter");
  await expect(editor).toHaveValue("Water the plants.");
  await editor.fill("---\nname: watering\ndescription: Waters.\n---\nWater the plants.");
  await orderFault(server.url, { procedure: "agentSkills/create", held: true });
  await button(page, "Save").click();
  await button(page, "Back").click();
  await expect(button(page, "daily-brief")).toBeVisible();
  await releaseHeld(server.url);
  await expect(button(page, "watering")).toBeVisible();

  await (await openComposer(page)).pressSequentially("/wat");
  await expect(page.getByRole("option", { name: /watering/ })).toBeVisible();

  await orderFault(server.url, { procedure: "agentSkills/list", status: 503 });
  await orderFault(server.url, { procedure: "marketplace/catalog", status: 503 });
  await page.goto("/skills");
  await button(page, "Retry").click();
  await button(page, "watering").click();
  await expect(button(page, "Save")).toBeDisabled();
  await editor.fill("---\nname: pruning\ndescription: Prunes.\n---\nPrune the roses.");
  await button(page, "Save").click();
  await expect(page.getByRole("heading", { name: "pruning" })).toBeVisible();
  await button(page, "Delete").click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click();
  await expect(button(page, "daily-brief")).toBeVisible();
  await expect(button(page, /watering|pruning/)).toBeHidden();
});
