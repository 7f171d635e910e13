/*
 * Walks through a bot's settings as a person on a phone would: editing, saving, failing and trying
 * again. Short helpers find controls by their exact accessible names, and openSettings leads from
 * the inbox through the chat to the settings. Failures are ordered from the service just before
 * the step that should meet them, and a held one waits until the test releases it. What reaches
 * the service is checked by the requests sent, the rest by what the screens show afterwards.
 */
import { readFileSync } from "node:fs";
import type { Page } from "@playwright/test";
import { orderFault, releaseHeld } from "#service/faults.ts";
import { everythingStored, expect, signUp, stopLongTimers, test } from "./app.ts";

/**
 * Playwright ignores exact when the name is a regular expression, so patterns need anchors of
 * their own.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true });
const press = (page: Page, name: string | RegExp) => button(page, name).click();
const field = (page: Page, name: string) => page.getByRole("textbox", { name, exact: true });
const radio = (page: Page, name: string) => page.getByRole("radio", { name, exact: true });
/**
 * Looks inside the open menu only, as the same words may also stand on the screen beneath it.
 */
const choose = (page: Page, name: string | RegExp) =>
  page.getByRole("menu").getByText(name, { exact: true }).first().click();

/**
 * Must start where the bot's row can be pressed. The wait for the avatar's button keeps a test
 * from typing before the settings are there.
 */
async function openSettings(page: Page, name: string) {
  await page.getByRole("button", { name }).first().click();
  await press(page, `${name}, Chat settings`);
  await button(page, "Edit avatar").waitFor();
}

/** What "bots/update" is sent from now on, without the bot's id. */
function watchUpdates(page: Page) {
  // The same array is returned at once and filled as requests go out, so it is compared only at
  // the end of a test.
  const updates: object[] = [];
  page.on("request", (request) => {
    if (!request.url().endsWith("/bots/update")) return;
    const { botId, ...changes } = request.postDataJSON().json;
    // The id differs from one sign-up to the next; without it, updates can be compared as a whole.
    updates.push(changes);
  });
  return updates;
}

test.use({ viewport: { width: 390, height: 844 } });
test.beforeEach(({ page, server }) => signUp(page, server));

test("a save that fails after its screen was left is told wherever the person is", async ({
  page,
  server,
}) => {
  await openSettings(page, "Ada");
  await field(page, "Instructions").fill("Answer in rhymes.");
  // Held back, the refusal can't arrive while the settings are still open.
  const refusal = { status: 403, message: "Not here", held: true };
  await orderFault(server.url, { procedure: "bots/update", ...refusal });
  await press(page, "Save");
  await press(page, "Back");
  // Proves that the settings have been left before the refusal is let go.
  await button(page, "Ada, Chat settings").waitFor();
  await releaseHeld(server.url);
  const alert = page.getByRole("alertdialog", { name: "Could not save bot" });
  await expect(alert).toContainText("Not here");
  await alert.getByRole("button", { name: "OK" }).click();

  // What was typed waits there for another try.
  await press(page, "Ada, Chat settings");
  await expect(field(page, "Instructions")).toHaveValue("Answer in rhymes.");
  await press(page, "Save");
  // The save that succeeds leads back to the chat, so the settings are opened again to see what
  // was stored.
  await press(page, "Ada, Chat settings");
  await expect(field(page, "Instructions")).toHaveValue("Answer in rhymes.");
  // No Save button means that the text is the stored one and no longer a draft.
  await expect(button(page, "Save")).toBeHidden();
});

test("a bot is set up anew, and the chat and the inbox show it", async ({ page, server }) => {
  const updates = watchUpdates(page);
  await openSettings(page, "Ada");
  await press(page, "Edit name");
  // The spaces around the name must be gone by the time it is sent, as the first recorded update
  // shows.
  await field(page, "Name").fill(" Grace ");
  await field(page, "Name").press("Enter");
  await expect(button(page, "Edit name")).toHaveText("Grace");
  // The name is sent on its own at Enter and leaves nothing for Save to do.
  await expect(button(page, "Save")).toBeHidden();

  await field(page, "Instructions").fill("Answer in rhymes.");
  await press(page, "Edit avatar");
  await radio(page, "Shape 4").click();
  await radio(page, "Color 3").press("Space");
  await press(page, "Done");
  await press(page, "Advanced");
  await press(page, "Model");
  await choose(page, /^Example Large/);
  await press(page, "Thinking");
  await choose(page, "High");
  await press(page, "Private");

  // Refuses one save only. The same button then sends the same changes again, which is why they
  // are expected twice below.
  await orderFault(server.url, { procedure: "bots/update", status: 403, message: "Not here" });
  await press(page, "Save");
  await expect(page.getByText("Not here")).toBeInViewport();
  await press(page, "Save");
  await expect(button(page, "Grace, Chat settings")).toBeVisible();
  // Shapes are counted from 0 in the stored value, so "Shape 4" becomes shape_3. The empty
  // expectedInstructions is the text as it stood before this edit.
  const sent = {
    instructions: "Answer in rhymes.",
    expectedInstructions: "",
    color: "#6A6BF5::shape_3",
    avatarSet: "organic",
    modelProvider: "example",
    modelId: "example-large",
    thinkingLevel: "high",
  };
  // Private is in none of the updates, though it was pressed; that it was kept is checked further
  // down.
  expect(updates).toEqual([{ name: "Grace" }, sent, sent]);

  await press(page, "Back");
  await openSettings(page, "Grace");
  await expect(field(page, "Instructions")).toHaveValue("Answer in rhymes.");
  await press(page, "Advanced");
  await expect(button(page, "Private")).toHaveAttribute("aria-pressed", "true");
  await button(page, "Instruction history").press("Enter");
  await choose(page, /\(Edited\)$/);
  await press(page, "Restore");
  await expect(field(page, "Instructions")).toHaveValue("");
  await expect(button(page, "Save")).toBeHidden();
});

test("open work is done and added, memory read, the bot exported and cleared", async ({
  page,
  server,
}) => {
  await openSettings(page, "Ada");
  const ticks = page.getByRole("checkbox");
  // Five are shown at first, out of six. Ticking one off leaves five, so "Show more" goes; the one
  // added later makes six again and brings it back.
  await expect(ticks).toHaveCount(5);
  await ticks.first().press("Space");
  await expect(button(page, "Show more")).toBeHidden();
  await press(page, "Add open work");
  await field(page, "Add open work").fill("Book the train");
  await orderFault(server.url, {
    procedure: "scratchpad/create",
    status: 403,
    message: "Not here",
  });
  await press(page, "Save");
  await expect(page.getByRole("alert")).toHaveText("Not here");
  // The form has closed on the refusal, and the focus must return to the button that opened it.
  // The typed text is kept for the next opening.
  await expect(button(page, "Add open work")).toBeFocused();
  await press(page, "Add open work");
  await expect(field(page, "Add open work")).toHaveValue("Book the train");
  await press(page, "Save");
  await expect(ticks.first()).toHaveAccessibleName("Complete Book the train");
  await press(page, "Show more");
  await expect(ticks).toHaveCount(6);

  await expect(button(page, "MEMORY.md")).toBeHidden();
  await press(page, "preferences.md");
  await expect(page.getByRole("alertdialog")).toContainText("Likes short answers");
  await press(page, "OK");

  await press(page, "Advanced");
  // The wait begins together with the press, because a download that started first would be
  // missed.
  const [file] = await Promise.all([page.waitForEvent("download"), press(page, "Export")]);
  expect(file.suggestedFilename()).toBe("Ada.json");
  const manifest = JSON.parse(readFileSync(await file.path(), "utf8"));
  // The empty objects accept any entry, but the history must have exactly two.
  expect(manifest).toMatchObject({ bot: { name: "Ada" }, history: [{}, {}] });

  await press(page, "Clear conversation");
  // The button in the dialog has the same name as the one that opened it, so it is looked up
  // within the dialog.
  await page.getByRole("alertdialog").getByRole("button", { name: "Clear conversation" }).click();
  await expect(button(page, "Ada, Chat settings")).toBeVisible();
  await expect(page.getByText("What can you do?")).toBeHidden();

  // Without this, the last check would also pass if the memory had never been stored in the
  // browser.
  await expect.poll(() => everythingStored(page)).toContain("Likes short answers");
  await press(page, "Back");
  await press(page, "Account");
  await press(page, "Sign out");
  await expect.poll(() => everythingStored(page)).not.toContain("Likes short answers");
});

test("choosing the icon set again takes a shape away, but no photo", async ({ page }) => {
  // Otto has a photo. The answer is changed so that the settings open with the other icon set and
  // "Original" is a real choice.
  await page.route("**/rpc/bots/get", async (route) => {
    const { json } = await (await route.fetch()).json();
    await route.fulfill({ json: { json: { ...json, avatarSet: "organic" } } });
  });
  await openSettings(page, "Otto");
  await press(page, "Edit avatar");
  await press(page, "Icon set");
  await choose(page, "Original");
  // The photo outlives the choice, so there is no default to pick until it has been removed.
  await expect(radio(page, "Default")).toBeHidden();
  await press(page, "Remove photo");
  await expect(radio(page, "Default")).toBeChecked();
  await radio(page, "Shape 4").click();
  await press(page, "Icon set");
  await choose(page, "Original");
  // With a shape in place of the photo, the same choice does clear it and falls back to the
  // default.
  await expect(radio(page, "Default")).toBeChecked();
});

test("a long list of models has a screen of its own, which hands its choice back", async ({
  page,
}) => {
  await page.route("**/rpc/models/list", async (route) => {
    const { json } = await (await route.fetch()).json();
    // Forty copies of the first model, m0 to m39, make the list long enough for its own screen.
    const more = Array.from({ length: 40 }, (_, n) => ({
      ...json[0],
      id: `m${n}`,
      label: `M${n}, whose name is too long for one line of a phone`,
    }));
    await route.fulfill({ json: { json: [...json, ...more] } });
  });
  await openSettings(page, "Ada");
  await page.goto(`${page.url()}&focus=model`);
  await expect(button(page, "Model")).toBeInViewport();
  // An unsaved draft, which has to survive the way to the list of models and back.
  await field(page, "Description").fill("Typed before");
  await press(page, "Model");
  await page.getByText("Example Swift").click();
  await expect(button(page, "Model")).toContainText("Example Swift");
  await expect(field(page, "Description")).toHaveValue("Typed before");
  // The focus=model in the address doesn't match, as no equals sign follows it. Only a choice left
  // behind in the address would.
  await expect(page).not.toHaveURL(/model=/);
  await press(page, "Model");
  await field(page, "Search").fill("M39");
  await press(page, /^M39/);
  await expect(button(page, "Model")).toContainText("M39");
  await press(page, "Model");
  // M39 is last in the list, so it is in view only if the screen scrolls to the current choice.
  await expect(button(page, /^M39/)).toBeInViewport({ ratio: 1 });
  await page.getByText("Space default").click();
  await expect(button(page, "Model")).toContainText("Space default");
});

test("what comes late doesn't take the page from under someone who writes", async ({
  page,
  server,
}) => {
  await openSettings(page, "Ada");
  // The memory is held back while the page is asked to focus the model, so this part arrives when
  // someone is already typing.
  await orderFault(server.url, { procedure: "memory/list", held: true });
  await page.goto(`${page.url()}&focus=model`);
  await field(page, "Instructions").fill("Answer in rhymes.");
  await releaseHeld(server.url);
  await expect(button(page, "Model")).toBeVisible();
  const place = () => field(page, "Instructions").boundingBox();
  const before = await place();
  // Thirty frames give a late scroll or shift the time to happen before the place is measured
  // again.
  await page.evaluate(async () => {
    for (let frame = 0; frame < 30; frame += 1) await new Promise(requestAnimationFrame);
  });
  expect(await place()).toEqual(before);
});

test("the profile leads to the settings, which can be loaded again after a failure", async ({
  page,
  server,
}) => {
  await page.getByRole("button", { name: "Ada" }).first().click();
  await press(page, "Bot actions");
  await page.getByText("Profile", { exact: true }).click();
  await expect(button(page, /^Routines/)).toContainText(/\d on/);
  await page.getByRole("switch", { name: "Notifications" }).waitFor();
  // Ordered once the profile has settled, so that the refusal meets the settings' request for the
  // bot.
  await orderFault(server.url, { procedure: "bots/get", status: 403, message: "Not here" });
  await press(page, "Chat settings");
  await press(page, "Retry");
  await press(page, "Edit label");
  await field(page, "Title").fill("Libraries");
  // Waiting starts before the press, or a quick answer could be missed. Going back only after it
  // makes sure that the label has been stored.
  const saved = page.waitForResponse("**/bots/update");
  await press(page, "Save");
  await saved;
  await press(page, "Back");
  // Copies on screens that are covered are left out, so the label has to be on the one in view.
  await expect(page.getByText("Libraries").filter({ visible: true })).toBeVisible();
});

test("the inbox beside the settings shows a new name without waiting for its poll", async ({
  page,
}) => {
  // With the long timers stopped, the new name can't have come from the inbox's next poll.
  await stopLongTimers(page);
  await page.reload();
  // Wide enough for the inbox to stay beside the settings, unlike the phone's size used in the
  // rest of the tests.
  await page.setViewportSize({ width: 1200, height: 800 });
  await openSettings(page, "Nora");
  await press(page, "Edit name");
  await field(page, "Name").fill("Grace");
  await press(page, "Save");
  await expect(page.getByRole("button", { name: /^Grace, / })).toBeVisible();
});
