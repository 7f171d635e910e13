/*
 * Sends the bot words that make it answer with a certain card, then uses the card as a person
 * would. The tests follow what a card leads to: a reply, an opened link, or a secret that must not
 * stay on the phone.
 */
import { expect, test } from "vitest";
import { inChat, send } from "../app.ts";
import { files } from "../fakes/files.ts";
import { links } from "../fakes/links.ts";

test("each card can be used", async () => {
  const { phone } = await inChat();
  // Each row is the word to send, the button to press and the text that proves it worked. Waiting
  // for that text keeps the next word from being sent too early.
  for (const [word, button, outcome] of [
    ["choice", "Plan a trip", "What shall I start with?"],
    ["cloud", "Pull request", "The pull request is ready for you."],
    ["undo", "Undo", "Restored"],
    ["mcp", "Approve", "Connected."],
    ["connect", "Authorize Calendar", "Connected"],
  ] as const) {
    await send(phone, word);
    await phone.press(button);
    await phone.sees(outcome);
  }
  await phone.seesNo("Sort my inbox");
  // The whole list is compared, so the other cards must not have opened anything, and the order
  // must be that of the rows.
  expect(links.of(phone).opened).toEqual([
    "https://example.com/pull/1",
    expect.stringContaining("/authorize"),
  ]);
  await send(phone, "subagent");
  await phone.sees(/^Scout found/); // until then its row may be replaced under the finger
  await phone.press("Scout");
  await phone.sees("Found three by the river.");
  await send(phone, "background");
  await phone.sees("Compare prices: Completed");
  await send(phone, "computer");
  await phone.sees("Open computer");
});

test("a code and a login are handed over, and kept nowhere", async () => {
  const { phone } = await inChat();
  await send(phone, "secret");
  await phone.type("Code", "hunter2");
  await phone.submit("Code");
  await phone.sees("Thank you, I'm in.");

  await send(phone, "login");
  await phone.press("Continue");
  await phone.type("Password", "hunter2");
  // The form is left half filled. When it is opened again, the password typed before must be gone.
  await phone.back();
  await phone.seesNo("Username");
  await phone.press("Continue");
  await phone.type("Username", "ada");
  expect(phone.names()).not.toContain("hunter2");
  await phone.type("Password", "hunter2");
  await phone.press("Save");
  await phone.seesNo("Username");

  await send(phone, "the end");
  // Without this wait the checks below could pass merely because nothing had been written yet.
  await phone.until("the chat to be saved", () => files.of(phone).hold("You said: “the end”"));
  expect(files.of(phone).hold("hunter2")).toBe(false);
  // This covers the secrets and preferences. The files are a Map, which JSON turns into `{}`, so
  // the line above looks through them.
  expect(JSON.stringify(phone.kill().storage)).not.toContain("hunter2");
});

test("a diagram takes the place of its code, and its links open nothing", async () => {
  const { phone } = await inChat();
  await send(phone, "diagram");
  const page = await phone.find((view) => view.name === "RNCWebView");
  await phone.sees("flowchart LR");
  // The test plays the page inside the web view: this message says that the drawing is done,
  // whereupon the code gives way.
  phone.fire(page, "topMessage", { data: JSON.stringify({ type: "drawn", height: 120 }) });
  await phone.seesNo("flowchart LR");
  phone.fire(page, "topShouldStartLoadWithRequest", { url: "https://example.com/" });
  // Once the page's process is gone there is no drawing to show, so the code must come back.
  phone.fire(page, "topRenderProcessGone", { didCrash: true });
  await phone.sees("flowchart LR");
  expect(links.of(phone).opened).toEqual([]);
});
