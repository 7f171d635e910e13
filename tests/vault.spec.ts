/*
 * Takes credentials through the vault's screens and checks that their secrets come to light just
 * where they are asked for. The first test runs a table of kinds through adding, replacing,
 * showing and removing, and at the end searches the page, the browser's storage and the console
 * for the secret. The second covers refusals and a cancelled confirmation. Both act through the
 * helpers below, which press a button, pick from its menu, or fill the form and wait until it
 * closes.
 */
import type { Page } from "@playwright/test";
import { orderFault } from "#service/faults.ts";
import { everythingStored, expect, pressGuarded, signUp, test } from "./app.ts";

/**
 * `exact` counts for strings alone; Playwright ignores it for an expression.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true });
const press = (page: Page, name: string | RegExp) => pressGuarded(button(page, name));
const field = (page: Page, name: string) => page.getByLabel(name, { exact: true });

/**
 * Serves the rows of the list and the form's "Type" button alike, as both open a menu.
 */
async function choose(page: Page, row: string | RegExp, name: string) {
  await press(page, row);
  await page.getByRole("menu").getByText(name, { exact: true }).click();
}

async function fillAndSave(page: Page, fields: Record<string, string>) {
  for (const [name, text] of Object.entries(fields)) await field(page, name).fill(text);
  await press(page, "Save");
  // A refused save leaves the dialog open, so it fails here and not at some later step.
  await expect(page.getByRole("dialog")).toBeHidden();
}

/** Safari lets a page copy only in the course of a press, and one without https only in the old way. */
function copyAsInSafari() {
  // Without `bind`, the kept function would lose its document and throw when called.
  const copy = document.execCommand.bind(document);
  // `globalThis.event` is set only while an event is being handled. A copy tried later, such as
  // after an awaited answer, gets false.
  document.execCommand = (command) => Boolean(globalThis.event) && copy(command);
  navigator.clipboard.writeText = () => {
    throw new TypeError();
  };
}

/**
 * The capital lets the shorthand `{ Site }` stand for the form's label "Site".
 */
const Site = "https://example.com";
/**
 * A row holds the kind, the fields that aren't secret, and the label of the secret one. The index
 * names the credential and steers the test, so the order matters: index 0 meets the code, index 4
 * is kept.
 */
const kinds = [
  ["Bearer token", { Site }, "Value"],
  ["Custom header", { Site, "Header name": "X-Key" }, "Value"],
  ["Basic auth", { Site, Username: "ada" }, "Value"],
  ["Website login", { Site }, "Password"],
  ["Command variable", {}, "Value"],
] as const;

test("a credential of each kind is added, replaced, shown and removed, and is stored nowhere", async ({
  page,
  server,
  context,
}) => {
  await context.grantPermissions(["clipboard-read", "clipboard-write"]);
  await page.addInitScript(copyAsInSafari);
  // Collected from before the sign-up, so that a secret logged at any step is found.
  const logged: string[] = [];
  page.on("console", (line) => logged.push(line.text()));
  await signUp(page, server);
  await press(page, "Account");
  await press(page, "Vault");

  for (const [index, [kind, destination, secretField]] of kinds.entries()) {
    // The form gets "Key-0" and the row is looked up as "key-0": names are listed in lower case.
    const row = new RegExp(`^key-${index}`);
    // A website login asks for its user name again on replacing, while basic auth has it among its
    // fixed fields.
    const user = kind === "Website login" ? { Username: "ada" } : undefined;
    await press(page, "Add credential");
    await choose(page, "Type", kind);
    await fillAndSave(page, {
      Name: `Key-${index}`,
      ...destination,
      ...user,
      [secretField]: "s3cret",
    });
    await choose(page, row, "Replace value");
    // The new value differs from the first, so seeing "s3cret-2" shows that the replacement took
    // effect.
    await fillAndSave(page, { ...user, [secretField]: `s3cret-${index}` });

    await choose(page, row, "Show");
    // One confirmation serves the later kinds too: from index 1 on, the secret must show without a
    // code.
    if (index === 0) {
      await press(page, "Email me a code");
      await field(page, "Code").fill("1");
      await press(page, "Continue");
      await expect(page.getByRole("alert")).toHaveText("Invalid code");
      await field(page, "Code").fill(server.mails.at(-1)?.text ?? "");
      await page.keyboard.press("Enter");
    }
    await expect(page.getByText(`s3cret-${index}`)).toBeVisible();
    await press(page, "Copy");
    if (user) await page.getByRole("menuitem", { name: "Copy Password" }).click();
    await expect
      .poll(() => page.evaluate(() => navigator.clipboard.readText()))
      .toBe(`s3cret-${index}`);
    // The last credential stays, for the look at the back button below.
    if (index === 4) break;

    await choose(page, row, "Remove");
    await press(page, "Remove");
    await expect(button(page, row)).toBeHidden();
  }

  await choose(page, /^key-4/, "Show");
  await expect(page.getByText("s3cret-4")).toBeVisible();
  void page.goBack().catch(() => {}); // closes the dialog alone, and waits for a new address
  await expect(page.getByText("s3cret-4")).toBeHidden();
  await page.goBack();
  await expect(button(page, "Sign out")).toBeVisible();
  // Gathered after the vault has been left. "s3cret" begins both the first values and their
  // replacements, so one search covers them.
  const everything = [await page.content(), await everythingStored(page), ...logged];
  expect(everything.join()).not.toContain("s3cret");
});

test("the vault says what is wrong, and a cancelled confirmation says nothing", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await orderFault(server.url, { procedure: "vault/list", status: 403, message: "Not now" });
  await page.goto("/vault");
  await press(page, "Retry");
  await press(page, "Add credential");
  await field(page, "Name").fill("path");
  await choose(page, "Type", "Command variable");
  // The form complains as soon as the type is chosen, without a save, and "path" in small letters
  // counts as $PATH.
  await expect(page.getByRole("alert")).toHaveText("$PATH is reserved. Choose another name.");
  await choose(page, "Type", "Bearer token");
  await field(page, "Site").fill("example.com/path");
  await field(page, "Value").fill("s3cret");
  await page.keyboard.press("Enter");
  await expect(page.getByRole("alert")).toContainText("Expected an HTTPS origin");
  // A refused save empties the secret, so it has to be typed again, while name and type stay as
  // they were.
  await expect(field(page, "Value")).toBeEmpty();
  await fillAndSave(page, { Site, Value: "s3cret" });

  await choose(page, /^path/, "Show");
  // While the dialog still fades in, Escape must not close the screen under it.
  const stillness = await page.addStyleTag({
    content: "div { animation-play-state: paused !important }",
  });
  await press(page, "Email me a code");
  // The dialog must still be there afterwards, since its "Cancel" is pressed next.
  await field(page, "Code").press("Escape");
  await stillness.evaluate((style: HTMLElement) => style.remove());
  await page.getByRole("dialog").getByRole("button", { name: "Cancel" }).click();
  await expect(button(page, "Add credential")).toBeEnabled();
  await expect(page.getByRole("alert")).toBeHidden();
});
