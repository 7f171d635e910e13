import type { Page } from "@playwright/test";
import { orderFault, releaseHeld } from "#service/faults.ts";
import { caller } from "#service/test-client.ts";
import { expect, pressGuarded, send, sendFirst, signUp, test } from "./app.ts";

const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true });
const group = (page: Page, name: string) => page.getByRole("group", { name });
const row = (page: Page, groupName: string, name: string) =>
  group(page, groupName).getByRole("button", { name: new RegExp(`^(\\d )?${name}`) });
const back = (page: Page) => button(page, "Back").click();

async function choose(page: Page, model: string, entry: string) {
  await button(page, `Options for ${model}`).click();
  await page.getByRole("menu").getByText(entry, { exact: true }).click();
}

async function replaceKey(page: Page, key: string) {
  await row(page, "Providers", "Example Models").click();
  await page.getByLabel("API key", { exact: true }).fill(key);
  await page.keyboard.press("Enter");
  await expect(page.getByText("Saved.").first()).toBeVisible();
  await expect(page.getByLabel("API key", { exact: true })).toBeFocused();
  await back(page);
}

test.beforeEach(({ page, server }) => signUp(page, server));

test("a message without a model goes once a provider is connected", async ({ page }) => {
  await page.goto("/models");
  await row(page, "Providers", "Example Models").click();
  await button(page, "Disconnect").click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Disconnect" }).click();
  await expect(row(page, "Main model", "Choose a model")).toBeVisible();
  await back(page);

  await page.getByRole("button", { name: "Ada" }).click();
  await sendFirst(page, "hi");
  await button(page, "Not Now").click();
  await page.getByText("Not sent. No model").click();
  await button(page, "Add Model").click();

  await row(page, "Main model", "Choose a model").click();
  await button(page, "OpenAI-compatible").click();
  await page.getByLabel("OpenAI-compatible server URL").fill("http://box:8000");
  await pressGuarded(button(page, "Find models"));
  await page.getByRole("radio", { name: "home-32b" }).click();
  await pressGuarded(button(page, "Save"));
  const connected = page.getByRole("button", { name: /^home-32b \(/ });
  await expect(connected).toHaveAttribute("aria-pressed", "true");
  await connected.click();
  await expect(row(page, "Main model", "home-32b")).toBeVisible();
  await expect(row(page, "Providers", "OpenAI-compatible")).toBeVisible();

  await back(page);
  await page.getByText("Not sent. Tap to retry").click();
  await expect(page.getByRole("log").getByText("to see what I can do")).toBeVisible();
});

test("a run that failed on its key works with a new one", async ({ page }) => {
  await page.goto("/models");
  await replaceKey(page, "sk-expired-key");
  await back(page);
  await page.getByRole("button", { name: "Ada" }).click();
  await sendFirst(page, "hi");
  await button(page, "Replace key").dblclick(); // one step back then leads here
  await replaceKey(page, "sk-fresh-key");
  await back(page);
  await send(page, "hi");
  await expect(page.getByRole("log").getByText("to see what I can do")).toBeVisible();
  expect(await page.evaluate(() => JSON.stringify([localStorage, history.state]))).not.toMatch(
    /sk-(expired|fresh)/,
  );
});

test("a run that failed on its model works with another one", async ({ page }) => {
  // Up to ten models are offered in a menu. More of them get the screen with the search.
  await page.route("**/rpc/models/list", async (route) => {
    const { json } = await (await route.fetch()).json();
    const more = [1, 2, 3, 4, 5, 6, 7, 8].map((n) => ({ ...json[1], id: `m${n}`, label: `M${n}` }));
    await route.fulfill({ json: { json: [...json, ...more] } });
  });
  await page.reload();
  await page.getByRole("button", { name: "Ada" }).click();
  await sendFirst(page, "retired");
  await button(page, "Change model").click();
  await expect(button(page, "Model")).toBeInViewport();
  await expect(button(page, "Model")).toContainText("Example Large");
  await page.getByRole("textbox", { name: "Description" }).fill("Typed before the pick");
  await button(page, "Model").click();
  await page.waitForURL(/bot-model/);
  await page.getByRole("textbox", { name: "Search" }).fill("swift");
  await button(page, /^Example Swift/).click();
  await expect(button(page, "Model")).toContainText("Example Swift");

  const saved = page.waitForRequest("**/rpc/bots/update");
  await button(page, "Save").click();
  expect((await saved).postDataJSON().json).toMatchObject({
    modelProvider: "example",
    modelId: "example-swift",
    description: "Typed before the pick",
  });
  await page.waitForURL(/thread/);
  await send(page, "hi");
  await expect(page.getByRole("log").getByText("to see what I can do")).toBeVisible();
  await expect(button(page, "Change model")).toBeHidden();
});

test("a provider is connected by signing in", async ({ page, context }) => {
  await context.route("https://*.example/**", (route) => route.fulfill({ body: "Sign in" }));
  await page.goto("/models");
  await button(page, "Add provider").click();
  await button(page, "Lantern").click();
  const opened = context.waitForEvent("page");
  await pressGuarded(button(page, "Sign in with Lantern"));
  await expect(await opened).toHaveURL("https://lantern.example/sign-in");
  await page.bringToFront();
  await expect(page.getByText("WDJB-MJHT")).toBeVisible();
  await expect(button(page, "Sign in again")).toBeVisible();
  await back(page);
  await expect(row(page, "Providers", "Lantern")).toBeVisible();
});

test("fallbacks are added and moved, and a refused change is taken back", async ({
  page,
  server,
}) => {
  const main = group(page, "Main model");
  await page.goto("/models");
  await choose(page, "Example Large", "High");
  await expect(main).toContainText("Example Models, Thinking: High");
  await row(page, "Main model", "Add fallback").click();
  await page.getByRole("textbox", { name: "Search" }).fill("swift");
  await button(page, "Example Swift (Example Models)").click();
  const saved = page.waitForResponse(
    (reply) =>
      reply
        .request()
        .postData()
        ?.includes('"primary":{"provider":"example","modelId":"example-swift"') === true,
  );
  await choose(page, "Example Swift", "Move up");
  await saved;
  await page.reload();
  await expect(row(page, "Main model", "Example Swift")).toHaveAccessibleName(/^1/);

  await orderFault(server.url, { procedure: "models/setRole", status: 403, message: "Not here" });
  await choose(page, "Example Large", "Remove");
  await expect(main.getByRole("alert")).toHaveText("Not here");
  await expect(row(page, "Main model", "Example Large")).toHaveAccessibleName(/^2/);

  await row(page, "Approval model", "House Mini").click();
  await button(page, "Example Judge (Example Models)").click();
  await row(page, "Approval model", "Example Judge").click();
  await button(page, "House Mini").click();
  await expect(row(page, "Approval model", "House Mini")).toBeVisible();
});

test("a fallback that another device has added stays when one is added here", async ({
  page,
  server,
}) => {
  await page.goto("/models");
  await row(page, "Main model", "Example Large").waitFor();
  const other = caller(server.url, await server.signIn("ada@example.com"));
  const backups = [{ provider: "example", modelId: "example-swift" }];
  await other.call("models/setRole", { role: "main", scope: "account", backups });
  await row(page, "Main model", "Add fallback").click();
  await button(page, "Example Text (Example Models)").click();
  await expect(row(page, "Main model", "Example Text")).toHaveAccessibleName(/^3/);
});

for (const procedure of ["models/role", "models/setRole"]) {
  test(`whoever has left hears that ${procedure} kept their choice from being saved`, async ({
    page,
    server,
  }) => {
    await page.goto("/models");
    await row(page, "Main model", "Add fallback").click();
    await orderFault(server.url, { procedure, held: true, status: 503 });
    await button(page, "Example Text (Example Models)").click();
    await row(page, "Main model", "Add fallback").waitFor();
    await back(page);
    await expect(page).not.toHaveURL(/models/);
    await releaseHeld(server.url);
    await expect(page.getByRole("alertdialog")).toContainText("Could not save models");
  });
}

test("a space has models of its own, and no list of providers", async ({ page }) => {
  const me = page.waitForResponse("**/rpc/me");
  await page.goto("/models");
  await page.goto(`/models?spaceId=${(await (await me).json()).json.spaceId}`);
  await row(page, "Main model", "Example Large").click();
  const saved = page.waitForResponse("**/rpc/models/setRole");
  await button(page, "Example Swift (Example Models)").click();
  await saved;
  await expect(row(page, "Main model", "Example Swift")).toBeVisible(); // the picker has closed
  await page.reload();
  await expect(row(page, "Main model", "Example Swift")).toBeVisible();
  await expect(group(page, "Providers")).toBeHidden();
  await page.goto("/models");
  await expect(row(page, "Main model", "Example Large")).toBeVisible();
});

test("the picker and the form say so when a reload has lost their request", async ({ page }) => {
  for (const opener of ["Add provider", "Example Models"]) {
    await page.goto("/models");
    await row(page, "Providers", opener).click();
    await page.waitForURL(/requestId/);
    await page.reload();
    await expect(page.getByText("Could not load model settings")).toBeVisible();
    await button(page, "Back").last().click();
    await expect(page).not.toHaveURL(/requestId/);
  }
});
