/*
 * Follows messages from the field to the server when something is in the way: files that are slow,
 * gone or too many, a reload, answers that get lost. Reading is held back in the page by
 * `slowReading` and let go by `finishReading`, while the server is held back or made to fail by
 * `orderFault` and let go by `releaseHeld`. This lets a test act at a moment that would otherwise
 * pass too fast. A message on its way is found as a button with its state in the name, and one
 * that has arrived as an article.
 */
import { rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "@playwright/test";
import { orderFault, releaseHeld } from "#service/faults.ts";
import { expect, send, sendFirst, signUp, test, type TestServer } from "./app.ts";

const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true });
const field = (page: Page) => page.getByRole("textbox", { name: /^Message/ });
/**
 * The exact name leaves out a message with files, as those add to its name.
 */
const message = (page: Page, text: string) =>
  page.getByRole("article", { name: `You ${text}`, exact: true });

async function openAda(page: Page, server: TestServer) {
  await signUp(page, server);
  await button(page, "Ada").click();
  await sendFirst(page, "hi");
  await page
    .getByText(/^Hi! Write/)
    .last()
    .waitFor();
}

/** From now on, files are read only after `finishReading()`. */
const slowReading = (page: Page) =>
  page.evaluate(() => {
    const { readAsDataURL } = FileReader.prototype;
    const { promise, resolve } = Promise.withResolvers<void>();
    // A function of its own `this`, since the reader it is called on must be handed to the real
    // method later. Reads begun before the patch are not held, and a reload drops the patch. Once
    // the promise is resolved, later reads go through as well.
    FileReader.prototype.readAsDataURL = function readLater(blob) {
      void promise.then(() => readAsDataURL.call(this, blob));
    };
    Object.assign(window, { finishReading: resolve });
  });
/**
 * Passed as a string because the function exists only on the page's window.
 */
const finishReading = (page: Page) => page.evaluate("finishReading()");

async function openDialog(page: Page) {
  await button(page, "Attach file").click();
  // Waiting starts before the click that opens the dialog, or the event could be missed.
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("menuitem", { name: "File" }).click();
  return chooser;
}

/** Real files, which may be gone when they are read. Returns what removes the first. */
async function attach(
  page: Page,
  { folder }: TestServer,
  names: string[],
  dialog = openDialog(page),
) {
  const paths = names.map((name) => join(folder, name));
  for (const path of paths) writeFileSync(path, "some text");
  // Given as paths, so the browser reads from disk when the page asks. A file removed between this
  // and the reading can't be read, which is what the returned function is for.
  await (await dialog).setFiles(paths);
  await button(page, `Remove ${names[0]}`).waitFor();
  return () => rmSync(paths[0]!);
}

/** In Ada's chat, a message on its way whose file is being read until `finishReading()`. */
async function sendWithSlowFile(page: Page, server: TestServer, text: string) {
  // Must come before the file is attached, or it might already be read.
  await slowReading(page);
  await attach(page, server, ["slow.txt"]);
  await send(page, text);
  await button(page, `${text}, slow.txt. Sending… Tap for options`).waitFor();
}

test("a message waits for its files in its chat, and holds up nobody else", async ({
  page,
  server,
}) => {
  await openAda(page, server);
  await sendWithSlowFile(page, server, "first");
  await expect(field(page)).toHaveValue("");
  await expect(button(page, "Remove slow.txt")).toBeHidden();
  await field(page).fill("an idea");
  await page.goBack();

  // Otto's message arrives while Ada's file is still unread: waiting is a matter of one chat.
  await button(page, /^Otto/).click();
  await send(page, "elsewhere");
  await expect(message(page, "elsewhere")).toBeVisible();
  await page.goBack();

  await button(page, /^Ada/).click();
  await expect(button(page, /^first, slow.txt. Sending…/)).toBeVisible();
  // This one has no files but stays behind "first", so that the two arrive in the order in which
  // they were written.
  await send(page, "second");
  await expect(button(page, "second. Sending… Tap for options")).toBeVisible();
  await finishReading(page);
  await expect(message(page, "second")).toBeVisible();
  await expect(button(page, /📎 slow.txt/)).toBeVisible();
  const own = page.getByRole("article", { name: /^You/ });
  // Given a list, the assertion wants exactly these two, in this order.
  await expect(own.filter({ hasText: /first|second/ })).toContainText(["first", "second"]);
});

test("what is taken back while its files are read is not sent", async ({ page, server }) => {
  await openAda(page, server);
  await sendWithSlowFile(page, server, "a secret");
  await send(page, "next");
  await button(page, /^a secret/).click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click();
  // Still before the reading ends: deleting the message has to free those behind it at once.
  await expect(message(page, "next")).toBeVisible();
  await finishReading(page);
  // Gives the deleted message time to turn up, if it were sent after all. The reload then shows
  // what the server has, not what the page remembers.
  await send(page, "last");
  await expect(message(page, "last")).toBeVisible();
  await page.reload();
  await expect(message(page, "last")).toBeVisible();
  await expect(page.getByText("a secret")).toHaveCount(0);
});

test("a file that can't be read is named wherever its sender is, and the rest can go", async ({
  page,
  server,
}) => {
  await openAda(page, server);
  await attach(page, server, ["fine.txt"]);
  // fine.txt has to be read through before reading is held back, so that gone.txt is the only one
  // to fail.
  await expect(page.getByLabel("Loading…")).toBeHidden();
  await slowReading(page);
  const remove = await attach(page, server, ["gone.txt"]);
  await send(page, "two files");
  // The failure is to come up on another screen than the chat it belongs to.
  await page.goBack();
  await button(page, /^Otto/).waitFor();
  // First the file goes, then reading is let go; the other way round it could still be read.
  remove();
  await finishReading(page);
  const alert = page.getByRole("alertdialog", { name: "Failed to send message" });
  await expect(alert).toContainText("gone.txt (permission denied)");
  await button(page, "OK").click();

  await button(page, /^Ada/).click();
  // The unsent message, the names of its files and the one already read must outlast a reload.
  await page.reload();
  await button(page, /^two files, fine.txt, gone.txt.*Tap for options$/).click();
  await button(page, "Send the rest").click();
  await expect(page.getByRole("article", { name: /^You two files 📎 fine.txt/ })).toHaveCount(1);
  await expect(page.getByText(/gone.txt/)).toHaveCount(0);
});

test("an unreadable file takes no other away, and files that have left don't count", async ({
  page,
  server,
}) => {
  await openAda(page, server);
  await attach(page, server, ["1.txt", "2.txt", "3.txt", "4.txt"]);
  // Opened while four files are attached, the most a message takes, and used once they have been
  // sent. The two new ones fit only if those that left are no longer counted.
  const dialog = openDialog(page);
  await dialog;
  await button(page, "Send").click();
  await expect(button(page, "Remove 1.txt")).toBeHidden();
  await slowReading(page);
  const remove = await attach(page, server, ["gone.txt", "fine.txt"], dialog);
  remove();
  await finishReading(page);
  await expect(
    page.getByText("Skipped gone.txt (permission denied)", { exact: true }),
  ).toBeVisible();
  // Fails if more than one button matches, so this also says that fine.txt is the only file left.
  await expect(button(page, /^Remove/)).toHaveAccessibleName("Remove fine.txt");
});

test("of five files none slips into the next message when one of them is empty", async ({
  page,
  server,
}) => {
  await openAda(page, server);
  await slowReading(page);
  const dialog = await openDialog(page);
  // Makes empty.txt with no bytes, then a.txt to d.txt. The first four fill the message and d.txt
  // is one too many. When empty.txt drops out, its place must not go to d.txt, nor may d.txt stay
  // behind for the next message.
  const files = ["", "a", "b", "c", "d"].map((text) => ({
    name: `${text || "empty"}.txt`,
    mimeType: "text/plain",
    buffer: Buffer.from(text),
  }));
  await dialog.setFiles(files);
  await button(page, "Remove c.txt").waitFor();
  await send(page, "my files");
  await finishReading(page);
  await button(page, "OK").click();
  await expect(page.getByText("Skipped d.txt (max 4 attachments)")).toBeVisible();
  await expect(button(page, /^Remove/)).toHaveCount(0);
});

test("a reload in the middle leaves the text, and says which file is gone", async ({
  page,
  server,
}) => {
  await openAda(page, server);
  await sendWithSlowFile(page, server, "my notes");
  await page.reload();
  // The page had not read the file when it was reloaded, so the text is kept but only the name of
  // the file.
  await button(page, /^my notes, slow.txt \(no longer available\). Not sent/).click();
  await button(page, "Send the rest").click();
  await expect(message(page, "my notes")).toHaveCount(1);
});

test("a message leaves the reader alone who has scrolled up since", async ({ page, server }) => {
  await openAda(page, server);
  await send(page, "markdown");
  await expect(page.getByRole("log").getByText("Mars")).toBeVisible();
  await expect(button(page, "Stop")).toBeHidden();
  await sendWithSlowFile(page, server, "first");
  await page.mouse.move(200, 400);
  // Up and away from the newest message, with the pointer over the list so that the wheel reaches
  // it.
  await page.mouse.wheel(0, -600);
  const line = page.getByRole("log").getByText("A short tour");
  await expect(line).toBeInViewport();
  const before = await line.boundingBox();
  await finishReading(page);
  await expect(button(page, /📎 slow.txt/)).toHaveCount(1);
  // Not merely still in view: the line may not have moved at all when the message arrived.
  expect(await line.boundingBox()).toEqual(before);
});

/** How far, at its worst, the view leaps up from one painted frame to the next. */
const leapsUp = (page: Page) =>
  page.getByRole("log").evaluateHandle((list) => {
    const seen = { farthest: 0, top: list.scrollTop };
    const look = () => {
      // From 900 to 300 is a leap of 600. A move down gives a negative number and changes nothing.
      seen.farthest = Math.max(seen.farthest, seen.top - list.scrollTop);
      seen.top = list.scrollTop;
      // The timeout puts the look after the frame is painted, so a jump that is corrected within a
      // frame doesn't count. It ends when the list leaves the page.
      if (list.isConnected) requestAnimationFrame(() => setTimeout(look));
    };
    look();
    // The test gets a handle to this live object, so it can ask for the farthest leap later, after
    // the message has been sent.
    return seen;
  });

test("the view stays with a long text that is sent, also once the chat is opened again", async ({
  page,
  server,
}) => {
  await openAda(page, server);
  const sendLong = async (name: string) => {
    const seen = await leapsUp(page);
    // About 3000 characters, enough to make both the field and the message high.
    await send(page, `${name} ${"and so on ".repeat(300)}`);
    await expect(page.getByRole("article", { name: `Ada You said: “${name}` })).toBeVisible();
    await expect(button(page, "Stop")).toBeHidden();
    // The field was high with the text in it, but not as high as a message.
    expect(await seen.evaluate(({ farthest }) => farthest)).toBeLessThan(1000);
    await expect(button(page, /^Jump to latest/)).toBeHidden();
  };
  for (const name of ["One", "Two", "Three", "Four"]) await sendLong(name);
  await page.goBack();
  await button(page, /^Ada/).click();
  await sendLong("Five");
});

test("a message that the server has is not shown as unsent when its answers get lost", async ({
  page,
  server,
}) => {
  await openAda(page, server);
  // The first answer is lost, and the tries after it get an error, so the page has to learn in
  // another way that the message arrived.
  await orderFault(server.url, { procedure: "threads/send", lost: true });
  await orderFault(server.url, { procedure: "threads/send", status: 500, times: 9 });
  await send(page, "once");
  await expect(message(page, "once")).toBeVisible();
  // A button with this text would be the message in its unsent form.
  await expect(button(page, /^once/)).toHaveCount(0);
  await page.reload();
  await expect(message(page, "once")).toBeVisible();
  await expect(button(page, /^once/)).toHaveCount(0);
});

test("a message whose answer was lost stands there once, also if its copy lacks the nonce", async ({
  page,
  server,
}) => {
  await openAda(page, server);
  const bubbles = page.getByRole("log").getByText("once", { exact: true });
  await orderFault(server.url, { procedure: "message nonce" });
  await orderFault(server.url, { procedure: "threads/send", lost: true });
  // Further tries are held, so the count below is taken while the page still has no answer, and
  // once more after the release.
  await orderFault(server.url, { procedure: "threads/send", held: true, times: 9 });
  await send(page, "once");
  await expect(message(page, "once")).toBeVisible();
  await expect(bubbles).toHaveCount(1);
  await releaseHeld(server.url);
  await send(page, "next"); // leaves when the server has answered
  await expect(message(page, "next")).toBeVisible();
  await expect(bubbles).toHaveCount(1);
});

test("who writes on is told to which group a message went, and led there", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await button(page, "Create").click();
  await button(page, "New group chat").click();
  await button(page, "Otto").click();
  await button(page, "Milo").click();
  await button(page, "Next").click();
  await page.getByRole("textbox", { name: "Group name" }).fill("Team");
  await page.getByRole("main").getByRole("button", { name: "Create", exact: true }).click();
  await page.getByRole("textbox", { name: "Message Team" }).waitFor();
  await page.goto("/");
  await button(page, /^Ada/).click();
  await sendFirst(page, "hi");
  // Held, so that the answer comes only after the reader has begun to write something else.
  await orderFault(server.url, { procedure: "threads/send", held: true });
  await field(page).fill("@Tea");
  await page.getByRole("option", { name: "@Team" }).click();
  // Typed after the mention; fill would replace what is in the field, and the mention with it.
  await field(page).pressSequentially("hello");
  await button(page, "Send").click();
  await expect(field(page)).toHaveValue("");
  await field(page).fill("and you");
  await releaseHeld(server.url);
  await button(page, "Sent to Team").click();
  await expect(page.getByRole("textbox", { name: "Message Team" })).toBeVisible();
  await expect(page.getByRole("article", { name: /^You.*hello/ })).toBeVisible();
  await page.goBack();
  // Being led to the group and back must not cost the draft in Ada's chat.
  await expect(field(page)).toHaveValue("and you");
});
