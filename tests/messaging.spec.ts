import type { Page } from "@playwright/test";
import { orderFault, releaseHeld } from "#service/faults.ts";
import { expect, pressGuarded, signUp, test } from "./app.ts";

const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true });
const press = (page: Page, name: string | RegExp) => pressGuarded(button(page, name));
const inRow = (page: Page, row: string, name: string) =>
  page.getByRole("group", { name: row, exact: true }).getByRole("button", { name });

async function choose(page: Page, row: string, name: string) {
  await press(page, row);
  await page.getByRole("menu").getByText(name, { exact: true }).click();
}

test("requests are answered, a chat app is linked and a channel set up", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await press(page, "Account");
  await press(page, "Messaging");
  await pressGuarded(inRow(page, "Book club", "Approve"));
  await inRow(page, "Sam's Juno", "Decline").click();
  await inRow(page, "Book club", "Leave").click();
  await expect(page.getByText(/Book club|Juno/)).toHaveCount(0);

  await page.route(
    "**/installations/start",
    (route) => route.fulfill({ json: { json: { url: "tel:1" } } }),
    { times: 1 },
  );
  await press(page, "Connect");
  await expect(page.getByRole("alert")).toHaveText("Something went wrong. Try again.");
  const opened = page.context().waitForEvent("page");
  await press(page, "Connect");
  await (await opened).close();
  await expect(page.getByText("Example workspace 1, Ada")).toBeVisible();

  await choose(page, "Bot", "Milo");
  await choose(page, "Connect a chat app", "Telegram");
  const code = page.getByText(/^Send \w+ to @example_bot from Telegram/);
  await expect(code).toBeVisible();
  await expect(async () => {
    await page.evaluate(() => document.dispatchEvent(new Event("visibilitychange")));
    await expect(page.getByText("@visitor1, Milo")).toBeVisible({ timeout: 3000 });
  }).toPass();
  await expect(code).toBeHidden();
  await press(page, "Unlink");
  await expect(button(page, "Unlink")).toBeHidden();

  await press(page, /^#releases/);
  await press(page, "Listen");
  await page.getByLabel("Room guidance").fill("Only about releases");
  await choose(page, "Uptime alerts", "Group updates");
  await page.getByLabel("Uptime alerts rollup hours").fill("1000");
  await press(page, "Save");
  await press(page, /^#releases/);
  await expect(button(page, "Listen")).toHaveAttribute("aria-pressed", "true");
  await expect(page.getByLabel("Uptime alerts rollup hours")).toHaveValue("720");
  await press(page, "Use default guidance");
  await expect(page.getByLabel("Room guidance")).toBeEmpty();

  // A refused text waits for whoever had left already.
  await page.getByLabel("Room guidance").fill("Only on Mondays");
  const refusal = { status: 403, message: "Not here", held: true };
  await orderFault(server.url, { procedure: "externalConversations/updatePolicy", ...refusal });
  await press(page, "Save");
  await press(page, "Back");
  await releaseHeld(server.url);
  await press(page, "OK");
  await press(page, /^#releases/);
  await expect(page.getByLabel("Room guidance")).toHaveValue("Only on Mondays");
});
