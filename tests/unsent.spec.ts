/*
 * Checks what becomes of chat messages that can't leave at once, because the server is down, slow
 * or refusing, or because the browser's storage is full. The usual path is to sign up, bring the
 * chat with Ada to rest, break something, send, repair it, and then look for the message among the
 * sent ones. Ordered faults live in the server and go with a restart, while storage faults live in
 * the loaded page and are undone by the `makeRoom` that the same patch put there.
 */
import type { Page } from "@playwright/test";
import { orderFault, releaseHeld } from "#service/faults.ts";
import { everythingStored, expect, send, sendFirst, signUp, test } from "./app.ts";

/**
 * The field's name goes on after "Message", as in "Message Milo", so just its start is matched.
 */
const field = (page: Page) => page.getByRole("textbox", { name: /^Message/ });
/**
 * A message that has left is an article with exactly this name. One that waits is looked for as a
 * button whose name tells its state.
 */
const message = (page: Page, text: string) =>
  page.getByRole("article", { name: `You ${text}`, exact: true });

/**
 * Waits for the greeting's answer as well as for "hi", so that no exchange is under way when a
 * test stops the server or orders a fault.
 */
async function openAda(page: Page) {
  await page.getByRole("button", { name: "Ada" }).click();
  await sendFirst(page, "hi");
  await message(page, "hi").waitFor();
  await page
    .getByText(/^Hi! Write/)
    .last()
    .waitFor();
}

/** The browser's database ends at its next change, and can't be opened: no byte is left. */
const fillStorage = (page: Page) =>
  page.evaluate(() => {
    // The real methods are kept in this closure for `makeRoom`. A reload would drop both the patch
    // and the way to undo it.
    const { commit } = IDBTransaction.prototype;
    const { open } = IDBFactory.prototype;
    Object.assign(IDBTransaction.prototype, {
      commit(this: IDBTransaction) {
        // Aborting takes back what the transaction wrote. A connection that the page closes itself
        // fires no "close" event, so one is dispatched by hand to look like the browser's own
        // doing.
        this.abort();
        this.db.close();
        this.db.dispatchEvent(new Event("close"));
      },
    });
    // With the old connection gone, a new one must fail too, or the app could simply open the
    // database again.
    IDBFactory.prototype.open = () => {
      throw new DOMException("", "QuotaExceededError");
    };
    // It has to be a global, since the tests call it later as the string "makeRoom()".
    Object.assign(window, {
      makeRoom() {
        IDBTransaction.prototype.commit = commit;
        IDBFactory.prototype.open = open;
      },
    });
  });

/**
 * Works for messages still in the queue, whose names go on after the text, as in "two. Sending…".
 * The text becomes part of an expression, so it must hold no special characters.
 */
async function drop(page: Page, text: string) {
  const unsent = page.getByRole("button", { name: new RegExp(`^${text}. `) });
  await unsent.click({ button: "right" });
  await page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click();
  await expect(unsent).toHaveCount(0);
}

// With the server down and the storage full, the messages exist in the open page alone, so this
// test must not reload.
test("messages that can't be stored wait in their chat until there is room", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await openAda(page);
  await server.stop();
  await fillStorage(page);
  const unsent = page.getByRole("button", { name: /Not sent/ });
  for (const text of ["one", "two"]) {
    await send(page, text);
    const alert = page.getByRole("alertdialog", { name: "Failed to send message" });
    await expect(alert).toContainText("Free up some space");
    // The alert has to be dismissed before the next message can be typed.
    await page.getByRole("button", { name: "OK" }).click();
  }
  // Given an array, the check also wants the texts in this order.
  await expect(unsent).toContainText(["one", "two"]);
  // As on a page without https.
  await page.evaluate(() => Reflect.deleteProperty(Navigator.prototype, "clipboard"));
  await unsent.first().click({ button: "right" });
  await page.getByRole("button", { name: "Copy" }).click();
  // Copying must leave the draft alone. The paste below then shows that the text did reach the
  // clipboard.
  await expect(field(page)).toHaveValue("");
  await field(page).press("ControlOrMeta+v");
  await expect(field(page)).toHaveValue("one");

  await page.evaluate("makeRoom()");
  await server.start();
  await unsent.first().click();
  await expect(message(page, "one")).toHaveCount(1);
  // Without `first()` this click needs a single match, so it also shows that "one" has left the
  // queue and "two" has not.
  await unsent.click();
  await expect(message(page, "two")).toHaveCount(1);
});

// The secret is on disk before the storage fails, so deleting it must reach the disk again once
// there is room.
test("what was deleted after the disk had been full is not sent", async ({ page, server }) => {
  await signUp(page, server);
  await openAda(page);
  await server.stop();
  await send(page, "a secret");
  await page.getByText(/Not sent/).waitFor();
  await expect.poll(() => everythingStored(page)).toContain("a secret");
  await fillStorage(page);
  await send(page, "another");
  await page.getByRole("button", { name: "OK" }).click();
  await page.evaluate("makeRoom()");
  await drop(page, "a secret");
  // Reloading sooner could read the secret back from the disk and send it.
  await expect.poll(() => everythingStored(page)).not.toContain("a secret");
  await server.start();
  await page.reload();
  // Right after a reload, an absence proves little. It is checked once a later message has gone
  // through.
  await send(page, "hello");
  await expect(message(page, "hello")).toHaveCount(1);
  await expect(page.getByText("a secret")).toHaveCount(0);
});

test("a disk that was full when the app started is read once there is room", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await openAda(page);
  await server.stop();
  await send(page, "one");
  await page.getByText(/Not sent/).waitFor();

  // An init script runs before the page's own scripts at the next load, so the present page keeps
  // its storage and the reloaded one starts without.
  await page.addInitScript(() => {
    const { open } = IDBFactory.prototype;
    IDBFactory.prototype.open = () => {
      throw new DOMException("", "QuotaExceededError");
    };
    Object.assign(window, { makeRoom: () => (IDBFactory.prototype.open = open) });
  });
  await server.start();
  await page.reload();
  await send(page, "two");
  await page.getByRole("alertdialog", { name: "Failed to send message" }).waitFor();
  await page.getByRole("button", { name: "OK" }).click();
  // Here the refused text is back in the field, so the next press on "Send" sends the same draft.
  await expect(field(page)).toHaveValue("two");

  await page.evaluate("makeRoom()");
  await page.getByRole("button", { name: "Send", exact: true }).click();
  await expect(message(page, "two")).toHaveCount(1);
  // Nobody pressed "one": it was read from the disk after room was made.
  await expect(message(page, "one")).toHaveCount(1);
});

test("messages behind a slow one are on their way too, and can be taken back", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await openAda(page);
  // The server holds "one" without an answer, which keeps "two" and "three" waiting behind it.
  await orderFault(server.url, { procedure: "threads/send", held: true });
  for (const text of ["one", "two", "three"]) await send(page, text);
  await expect(page.getByRole("button", { name: "one. Sending…", exact: true })).toBeDisabled();
  await expect(page.getByRole("button", { name: /Sending… Tap for options$/ })).toHaveCount(2);
  await expect(page.getByText(/Not sent/)).toHaveCount(0);
  await drop(page, "two");
  await releaseHeld(server.url);
  // "three" stood behind "two", so once it has arrived, the turn of "two" has passed.
  await expect(message(page, "three")).toHaveCount(1);
  await expect(page.getByText("two", { exact: true })).toHaveCount(0);
});

test("a message leaves by itself after the pause that the server asked for", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await openAda(page);
  await orderFault(server.url, { procedure: "threads/send", status: 429, retryAfter: "1" });
  await send(page, "one");
  // Seeing the failure first shows that the message arrives by a second try, with no press in
  // between.
  await page.getByText(/Not sent/).waitFor();
  await expect(message(page, "one")).toHaveCount(1);
});

test("a new password keeps what waits to be sent", async ({ page, server }) => {
  await page.goto("/");
  const account = { email: "ada@example.com", password: "correct horse", name: "Ada" };
  await page.request.post("/api/auth/sign-up/email", { data: account });
  await page.goto("/sign-in?mode=in");
  await page.getByRole("textbox", { name: "Email" }).fill(account.email);
  await page.getByRole("textbox", { name: "Password" }).fill(account.password);
  await page.getByRole("button", { name: "Sign in", exact: true }).click();
  await openAda(page);
  // Enough failures to outlast the tries made while the password is being changed.
  await orderFault(server.url, { procedure: "threads/send", status: 503, times: 99 });
  await send(page, "one");
  await page.getByText(/Not sent/).waitFor();

  await page.goto("/change-password");
  await page.getByLabel("Current password").fill(account.password);
  await page.getByLabel("New password").fill("battery staple");
  await page.getByLabel("Confirm password").fill("battery staple");
  await page.getByRole("button", { name: "Change password" }).click();
  await expect(page).not.toHaveURL(/password/);
  await page.getByRole("button", { name: /^Ada/ }).click();
  await page.getByText(/Not sent/).waitFor();
  await server.stop();
  await server.start(); // without the fault
  await expect(message(page, "one")).toHaveCount(1);
});
