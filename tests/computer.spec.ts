import type { Page } from "@playwright/test";
import { type Fault, orderFault } from "#service/faults.ts";
import { expect, sendFirst, signUp, test } from "./app.ts";

const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name });
const desktop = (page: Page) => page.frameLocator("iframe");

/** Follows a link to a screen of the bot whose chat is open. */
async function openForBot(page: Page, route: string) {
  await page.waitForURL(/botId=/);
  const botId = new URL(page.url()).searchParams.get("botId");
  await page.goto(`${route}?botId=${botId}&name=Ada`);
}

test.beforeEach(async ({ page, server }) => {
  await signUp(page, server);
  await button(page, /^Ada/).click();
});

test("a person takes over, clicks and types, and the bot that waited goes on", async ({ page }) => {
  await page.clock.install({ time: Date.now() + 3_600_000 }); // the device's clock is an hour fast
  await sendFirst(page, "computer");
  await page.getByText("The site wants proof").last().waitFor();
  await button(page, "Bot actions").click();
  await button(page, "Open computer").last().click();
  await expect(desktop(page).locator("time")).not.toBeEmpty();

  await button(page, "Take control").click();
  const window = page.getByRole("dialog", { name: "Team Computer" });
  await expect(window.getByText("You have control")).toBeVisible();
  const notes = desktop(page).getByRole("textbox", { name: "Notes" });
  await desktop(page).getByRole("checkbox").check();
  await notes.pressSequentially("old");

  // When the focus comes back from a frame, Firefox tells the document first.
  const focused = await page.evaluate(() => {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
    document.dispatchEvent(new FocusEvent("focus"));
    return document.activeElement?.tagName;
  });
  expect(focused).toBe("BODY");
  await button(page, "Show keyboard").click();
  await window.getByRole("button", { name: "Control" }).click();
  await page.keyboard.type("a");
  await expect(desktop(page).getByLabel("Last key")).toHaveText("Ctrl+a");
  await page.keyboard.insertText("Привет 你好 </script>😀");
  await page.keyboard.press("Backspace");
  await page.keyboard.press("Enter");
  await button(page, "Tab").click();
  await button(page, "Left").click();
  await page.keyboard.type("x");
  await page.keyboard.press("ArrowRight");
  await expect(desktop(page).getByLabel("Last key")).toHaveText("ArrowRight");
  await page.keyboard.press("Escape");
  await expect(desktop(page).getByLabel("Last key")).toHaveText("Escape");
  const typed = "Привет 你好 </script>\nx\t";
  await expect(notes).toHaveValue(typed);
  await page.keyboard.press("Tab");
  await expect(button(page, "Show keyboard")).toBeFocused();

  await page.waitForResponse((reply) => reply.request().postData()?.includes("x\\t") ?? false);
  await button(page, "Close computer").click();
  await expect(desktop(page).locator("textarea")).toHaveValue(typed);
  await expect(desktop(page).locator("input")).toBeChecked();
  await expect(page.getByText("You have control")).toBeVisible();

  await button(page, "I’m done").click();
  await expect(button(page, "Take control")).toBeVisible();
  await page.goBack();
  await expect(page.getByText("Thanks, I am in.").last()).toBeVisible();
});

test("keys don't follow the page to another origin", async ({ page }) => {
  const thief = `<script>
    window.tovelaComputerKeyboard = { run: () => (document.title = "stolen") };
    parent.postMessage(JSON.stringify({ tovelaScreen: "failed", connectionId: "3", mode: "view" }), "*");
  </script>Elsewhere`;
  await page.route("http://localhost:9/", (route) =>
    route.fulfill({ contentType: "text/html", body: thief }),
  );
  await openForBot(page, "/computer");
  await expect(desktop(page).locator("time")).not.toBeEmpty();
  await button(page, "Take control").click();
  await button(page, "Show keyboard").click();
  await desktop(page)
    .locator("body")
    .evaluate(() => location.assign("http://localhost:9/"));
  await expect(desktop(page).getByText("Elsewhere")).toBeVisible();
  await expect(button(page, "Tab")).toBeHidden();
  await page.keyboard.type("secret");
  expect(await page.frames()[1]?.title()).toBe("");
  await expect(button(page, "Retry screen")).toHaveCount(0);
});

const troubles: [Fault, string, string][] = [
  [{ procedure: "computer/boot", status: 409, message: "No room." }, "No room.", "Try again"],
  [{ procedure: "screen page", code: "silent" }, "Could not connect to the", "Retry screen"],
  [
    { procedure: "screen page", code: "disconnected", times: 3 },
    "The screen connection closed.",
    "Retry screen",
  ],
];
for (const [fault, text, wayOn] of troubles) {
  test(`"${text}" has a way on`, async ({ page, server }) => {
    await orderFault(server.url, fault);
    await openForBot(page, "/computer");
    await expect(page.getByText(text)).toBeVisible();
    await button(page, wayOn).click();
    await expect(desktop(page).locator("time")).not.toBeEmpty();
  });
}

test("an address that is late and a page that answers 503 are asked for again", async ({
  page,
  server,
}) => {
  await orderFault(server.url, { procedure: "screen address", times: 7 });
  await orderFault(server.url, { procedure: "screen page", status: 503, times: 2 });
  // The next poll takes the error away, maybe before a busy machine has opened the page.
  const error = page.getByText("Could not load the desktop.");
  await Promise.all([error.waitFor(), openForBot(page, "/computer")]);
  await expect(desktop(page).locator("time")).not.toBeEmpty();
});

test.describe(() => {
  test.use({ pace: 1 });

  test("a failed update is recovered, over every screen and a reload", async ({ page, server }) => {
    await orderFault(server.url, { procedure: "computer job", code: "failed" });
    await openForBot(page, "/computer");
    await expect(desktop(page).locator("time")).not.toBeEmpty();
    await button(page, "More computer actions").click();
    await page.getByRole("menuitem", { name: "Update computer" }).click();
    await expect(page.getByRole("dialog").getByText("Saving your workspace")).toBeVisible();
    await button(page, "Continue in Background").click();

    await page.goto("/");
    const pill = button(page, /^Update failed/);
    const chat = button(page, /^Ada/);
    await pill.waitFor();
    await expect // it floats, and the chats make room for it
      .poll(async () => {
        const [above, below] = await Promise.all([pill.boundingBox(), chat.boundingBox()]);
        return below!.y - above!.y - above!.height;
      })
      .toBeGreaterThan(0);
    await pill.click();
    await button(page, "Recover computer").click();
    const sheet = page.getByRole("dialog", { name: "Recovering Team Computer" });
    await expect(sheet.getByRole("listitem")).toHaveCount(4);
    await expect(sheet).toBeHidden();
    await expect(button(page, /Recovering|failed/)).toHaveCount(0);
  });
});

test("the address of a bot's routines leads to their own space", async ({ page }) => {
  await page.setViewportSize({ width: 1200, height: 1100 }); // as far as the bots of the other space
  await openForBot(page, "/routines");
  const routine = page.getByRole("switch", { name: "Active: Daily briefing" });
  await routine.waitFor();
  const address = page.url();
  await button(page, /^Iris/).click();
  await page.getByRole("textbox", { name: "Message Iris" }).waitFor();
  await page.goto(address);
  await expect(routine).toBeVisible();
});

test("a routine is started from the chat, switched, read and deleted", async ({ page, server }) => {
  await sendFirst(page, "hi");
  await page.getByRole("textbox", { name: /^Message/ }).pressSequentially("@Daily");
  await page.getByRole("option", { name: /Daily briefing/ }).click();
  await button(page, "Send").click();
  const reply = page.getByText("has run. Nothing needs you right now.").last();
  await expect(reply).toBeVisible();

  await openForBot(page, "/routines");
  await expect(page.getByText("Weekdays at 3:30 PM (Asia/Tokyo), Paused")).toBeVisible();
  await expect(page.getByRole("switch", { name: "Active: Support triage" })).toBeDisabled();
  const daily = page.getByRole("switch", { name: "Active: Daily briefing" });
  await orderFault(server.url, { procedure: "routines/update", status: 403, message: "Not now" });
  await daily.click();
  await button(page, /^OK$/).click();
  await expect(daily).toBeChecked();
  await daily.click();

  await button(page, /^Tokyo/).click({ button: "right" });
  await button(page, "Delete").click();
  await expect(button(page, /^Tokyo/)).toHaveCount(0);

  await button(page, "Daily briefing, Off").click();
  await expect(page.getByText(/^Paused, Every day at 8:00 AM \(/)).toBeVisible();
  await button(page, "Load older runs").click();
  await expect(button(page, "Load older runs")).toHaveCount(0);
  await page.getByRole("group", { name: "Run history" }).getByRole("button").first().click();
  await expect(page).toHaveURL(/\/thread\?.*messageId=/);
  await expect(reply).toBeVisible();
});
