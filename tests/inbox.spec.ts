import type { Page } from "@playwright/test";
import { orderFault, releaseHeld } from "#service/faults.ts";
import { expect, sendFirst, signUp, test } from "./app.ts";

test.use({ viewport: { width: 1200, height: 800 } });
test.beforeEach(({ page, server }) => signUp(page, server));

const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true });
const row = (page: Page, name: string) => button(page, new RegExp(`^${name}, `));
const field = (page: Page, name: string) => page.getByRole("textbox", { name, exact: true });

async function createBot(page: Page) {
  await button(page, "Create").click();
  await button(page, "New bot").click();
}

test("a new bot doesn't open over the chat in which the person writes", async ({
  page,
  server,
}) => {
  await row(page, "Milo").click();
  await orderFault(server.url, { procedure: "bots/create", held: true });
  await createBot(page);
  await field(page, "Message Milo").fill("Half a thought");
  await releaseHeld(server.url);
  await expect(row(page, "New Bot")).toBeVisible();
  await expect(field(page, "Message Milo")).toHaveValue("Half a thought");

  await createBot(page);
  await expect(field(page, "Message New Bot")).toBeVisible();
});

test("a message that goes to a group takes nobody out of the next one", async ({
  page,
  server,
}) => {
  await button(page, "Ada").click();
  await sendFirst(page, "hello");
  const message = field(page, "Message Ada");
  for (const next of ["Half a thought", ""]) {
    await message.fill("");
    await message.pressSequentially("@Week");
    await page.getByRole("option", { name: "@Weekend" }).click();
    await page.keyboard.type("who is free?");
    await orderFault(server.url, { procedure: "threads/send", held: true });
    await button(page, "Send").click();
    await message.fill(next);
    const isSent = page.waitForResponse(/threads\/send$/);
    await releaseHeld(server.url);
    await isSent;
    if (next) await expect(message).toHaveValue(next);
  }
  await expect(field(page, "Message Weekend")).toBeVisible();
});

test("a chat that is archived from its row closes, with one load and one count", async ({
  page,
}) => {
  await page.waitForLoadState("networkidle"); // an open chat's stream never is
  await button(page, "Ada").click();
  await expect(field(page, "Message Ada")).toBeVisible();
  let calls: string[] = [];
  page.on("request", (request) => {
    const name = /rpc\/(.+)$/.exec(request.url())?.[1] ?? "";
    if (name === "bots/archive") calls = [];
    else calls.push(name);
  });
  await button(page, "Ada").first().click({ button: "right" });
  await page.getByRole("dialog").getByRole("button", { name: "Archive", exact: true }).click();
  await expect(page.getByText("Pick a chat")).toBeVisible();
  await expect(button(page, "Archived, 3")).toBeVisible();
  const count = (name: string) => calls.filter((call) => call === name).length;
  expect([count("me"), count("groups/listArchived")]).toEqual([1, 2]); // there are two spaces
});

test("a start asks for the inbox once, and before the first screen is drawn", async ({ page }) => {
  await page.waitForLoadState("networkidle");
  const calls: string[] = [];
  page.on("request", (request) => calls.push(/rpc\/(.+)$/.exec(request.url())?.[1] ?? ""));
  await page.reload();
  await expect(button(page, "Archived, 2")).toBeVisible();
  const inbox = calls.filter((call) => /^(spaces\/list|me|analytics\/screen)$/.test(call));
  expect(inbox).toEqual(["spaces/list", "me", "analytics/screen"]);
});

test("Escape leaves a field first, and what was typed stays", async ({ page }) => {
  await page.goto("/skill");
  await field(page, "SKILL.md").fill("An hour's work");
  await page.keyboard.press("Escape");
  await expect(field(page, "SKILL.md")).toHaveValue("An hour's work");
  await expect(field(page, "SKILL.md")).not.toBeFocused();
  await page.keyboard.press("Escape");
  await expect(field(page, "SKILL.md")).toBeHidden();

  await page.goto("/account");
  await button(page, /Edit name/).click();
  await page.getByRole("dialog").waitFor(); // it hears Escape only when it has come in
  await page.keyboard.press("Escape"); // nothing was typed
  await expect(field(page, "Name")).toBeHidden();
  await button(page, /Edit name/).click();
  await field(page, "Name").fill("Ada L");
  await page.getByRole("dialog").waitFor();
  await page.keyboard.press("Escape");
  await expect(field(page, "Name")).not.toBeFocused();
  await expect(field(page, "Name")).toHaveValue("Ada L");
  await page.keyboard.press("Escape");
  await expect(field(page, "Name")).toBeHidden();
  await expect(page.getByRole("heading", { name: "Account" })).toBeVisible();
});

test("one Escape doesn't drop a text that was refused and has come back", async ({
  page,
  server,
}) => {
  await page.goto("/skills");
  await button(page, "New skill").click();
  await field(page, "SKILL.md").fill("An hour's work");
  await orderFault(server.url, { procedure: "agentSkills/create", status: 400, held: true });
  await button(page, "Save").click();
  await button(page, "Back").click();
  await releaseHeld(server.url);
  await button(page, "OK").click();
  await button(page, "New skill").click();
  await field(page, "SKILL.md").click();
  await page.keyboard.press("Escape");
  await expect(field(page, "SKILL.md")).toHaveValue("An hour's work");
  await expect(field(page, "SKILL.md")).not.toBeFocused();
  await page.keyboard.press("Escape");
  await expect(field(page, "SKILL.md")).toBeHidden();
});

test("Escape closes a dialog above a refused text that has come back", async ({ page, server }) => {
  await button(page, "Ada").click();
  await button(page, "Ada, Chat settings").click();
  await field(page, "Instructions").fill("An hour's work");
  await orderFault(server.url, { procedure: "bots/update", status: 400, held: true });
  await button(page, "Save").click();
  await button(page, "Back").click();
  await releaseHeld(server.url);
  await button(page, "OK").click();
  await button(page, "Ada, Chat settings").click();
  await expect(field(page, "Instructions")).toHaveValue("An hour's work");
  await button(page, "Edit name").click();
  await page.getByRole("dialog").waitFor(); // it takes no key while it fades in
  await page.keyboard.press("Escape");
  await expect(field(page, "Name")).toBeHidden();
  await expect(field(page, "Instructions")).toHaveValue("An hour's work");
});

test("Escape that gives up a word in the making leaves the form open", async ({ page }) => {
  await page.goto("/account");
  await button(page, /Edit name/).click();
  await page.getByRole("dialog").waitFor();
  const keyboard = await page.context().newCDPSession(page);
  const compose = (text: string) =>
    keyboard.send("Input.imeSetComposition", { text, selectionStart: 0, selectionEnd: 0 });
  await compose("にほん");
  await keyboard.send("Input.dispatchKeyEvent", { type: "rawKeyDown", key: "Process" });
  await compose("");
  await keyboard.send("Input.dispatchKeyEvent", { type: "keyUp", key: "Escape" });
  // Safari tells of the key when the word has gone already.
  const late = { key: "Escape", windowsVirtualKeyCode: 229 };
  await keyboard.send("Input.dispatchKeyEvent", { type: "rawKeyDown", ...late });
  await keyboard.send("Input.dispatchKeyEvent", { type: "keyUp", key: "Escape" });
  await field(page, "Name").fill("Ada L");
  await button(page, "Save").click();
  await expect(button(page, "Edit name")).toContainText("Ada L");
});

test("a chat between bots that names none says so", async ({ page }) => {
  await page.goto("/peer-chat");
  await expect(page.getByRole("heading", { name: "Page not found" })).toBeVisible();
});

test("Return keeps the focus in a search field", async ({ page }) => {
  for (const address of ["/search", "/integrations", "/artifacts"]) {
    await page.goto(address);
    const search = page.getByRole("textbox").or(page.getByRole("searchbox")).first();
    await search.fill("a");
    await search.press("Enter");
    await expect(search).toBeFocused();
  }
});

test("the list shows where one is, however one got there", async ({ page }) => {
  await page.setViewportSize({ width: 1200, height: 400 });
  const chats = page.getByRole("navigation", { name: "Chats" });
  await row(page, "Launch").click();
  await expect(field(page, "Message Launch")).toBeVisible();
  await page.reload();
  await expect(chats.getByRole("button", { name: /^Launch/ })).toBeInViewport({ ratio: 1 });

  await createBot(page);
  await expect(chats.getByRole("button", { name: /^New Bot/ })).toBeInViewport({ ratio: 1 });

  await button(page, "Create").click();
  await button(page, "New private space").click();
  await page.getByRole("textbox", { name: "Name" }).fill("Support");
  await button(page, "Create space").click();
  await expect(button(page, "Support")).toBeInViewport({ ratio: 1 });
});

test("what is asked for in one space comes there, and takes nobody out of the next", async ({
  page,
  server,
}) => {
  const main = page.getByRole("main");
  await orderFault(server.url, { procedure: "bots/list", held: true });
  await createBot(page);
  await button(page, "Studio").click();
  await releaseHeld(server.url);
  await expect(row(page, "New Bot")).toBeVisible();
  await expect(page.getByText("Pick a chat")).toBeVisible();

  // A form comes back in its own space, too.
  await button(page, "Personal").click();
  await button(page, "Create").click();
  await button(page, "New group chat").click();
  await main.getByRole("button", { name: "New Bot", exact: true }).click();
  await button(page, "Search").click();
  await page.getByRole("textbox", { name: "Search" }).fill("Iris");
  await main.getByRole("button", { name: /^Iris/ }).click();
  await expect(field(page, "Message Iris")).toBeVisible();
  await page.goBack();
  await main.getByRole("button", { name: "Ada", exact: true }).click();
  await button(page, "Next").click();
  await field(page, "Group name").fill("Trip");
  await main.getByRole("button", { name: "Create", exact: true }).click();
  await expect(field(page, "Message Trip")).toBeVisible();
});
