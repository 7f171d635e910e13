/*
 * Playwright tests in which an open app page has to cope with a change made to the same account
 * from elsewhere. The change comes from a second browser context, from direct API calls, or from a
 * sign-out request sent with the page's own token. The order is what matters: the page loads its
 * state or holds unsent text first, then the outside change lands, then the page is checked. Text
 * a person has typed must survive, be offered for copying, or replace newer content only after a
 * warning.
 */
import type { Page } from "@playwright/test";
import type { ThreadMessage } from "#contract/messages/message.ts";
import { orderFault } from "#service/faults.ts";
import { caller } from "#service/test-client.ts";
import {
  everythingStored,
  expect,
  send,
  sendFirst,
  signInByCode,
  signUp,
  test,
  type TestServer,
} from "./app.ts";

/**
 * `exact` makes a string match the whole name, case included, so "Copy" doesn't find a longer
 * name. Playwright ignores it for a regular expression, which is why /^Ada/ can match by its
 * beginning.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true });
const field = (page: Page, name: string) => page.getByRole("textbox", { name, exact: true });
const copied = (page: Page) => page.evaluate(() => navigator.clipboard.readText());

/** The same person on another device, by the calls that it sends. */
async function otherDevice(server: TestServer, spaceId = "") {
  const token = await server.signIn("ada@example.com");
  // With an empty `spaceId` the header is left out altogether rather than sent empty.
  return caller(server.url, token, spaceId ? { "x-tovela-space-id": spaceId } : {}).call;
}

// `copied` reads the clipboard from inside the page, which Chromium refuses without this
// permission.
test.use({ permissions: ["clipboard-read", "clipboard-write"] });

test("what another device does to an open chat shows at once", async ({
  page,
  server,
  browser,
  baseURL,
}) => {
  await signUp(page, server);
  await button(page, "Ada").click();
  await sendFirst(page, "hi");
  await expect(page.getByRole("article", { name: /Hi! Write help/ })).toBeVisible();
  await field(page, "Message Ada").fill("half a thought");

  // A new context shares no cookies or storage with `page`, so it has to sign in for itself. It
  // gets `baseURL` by hand so that `goto("/")` resolves.
  const context = await browser.newContext({ baseURL, viewport: { width: 390, height: 844 } });
  const other = await context.newPage();
  await other.goto("/");
  await signInByCode(other, server);
  await button(other, /^Ada/).click();
  await button(other, "Ada, Chat settings").click();
  await button(other, "Edit name").click();
  await field(other, "Name").fill("Grace");
  await field(other, "Name").press("Enter");
  await expect(button(page, "Grace, Chat settings")).toBeVisible();
  // The field is named after the bot, so the old locator would no longer match. The draft has to
  // outlive that renaming.
  await expect(field(page, "Message Grace")).toHaveValue("half a thought");

  await button(other, "Back").click();
  await button(other, "Bot actions").click();
  await other.getByText("Delete…").click();
  await button(other, "Keep memories").click();
  await expect(page.getByRole("alert")).toContainText("This chat was deleted.");
  await expect(page.getByRole("alert")).toContainText("half a thought");
  // With no field left to hold the draft, the alert is where it can still be read and copied.
  await expect(page.getByRole("textbox")).toHaveCount(0);
  await expect(button(page, "Copy")).toBeVisible();
  await context.close();
});

/** Leaves an unsent message in a chat of another space. Returns what deletes one of the two elsewhere. */
async function waitInOtherSpace(page: Page, server: TestServer) {
  await signUp(page, server);
  // `call` names no space and `inside` names the new one. The bot is created and removed through
  // `inside`, the space itself through `call`.
  const call = await otherDevice(server);
  const { id: spaceId } = await call("spaces/create", { name: "Garden" });
  const inside = await otherDevice(server, spaceId);
  const { id: botId } = await inside("bots/create", { name: "Fern" });
  await page.goto(`/thread?botId=${botId}&spaceId=${spaceId}`);
  await sendFirst(page, "hi");
  await expect(page.getByRole("article", { name: /Hi! Write help/ })).toBeVisible();
  // Ordered only after the first message was answered, since it makes sending fail. The next
  // message then stays in the chat as "Not sent".
  await orderFault(server.url, { procedure: "threads/send", status: 503, times: 99 });
  await send(page, "are you there?");
  // Callers may delete as soon as this returns, so the failure must already show by then.
  await page.getByText(/Not sent/).waitFor();
  return (deleted: "space" | "bot") =>
    deleted === "space"
      ? call("spaces/remove", { spaceId })
      : inside("bots/remove", { botId, deleteMemories: false });
}

for (const deleted of ["space", "bot"] as const) {
  test(`a deleted ${deleted} gives back what was being written there, and what waits`, async ({
    page,
    server,
  }) => {
    const remove = await waitInOtherSpace(page, server);
    // Two texts are now at stake: "are you there?", which failed to send, and this draft. The
    // dialog gives back the first and the alert the second, so each is copied and compared
    // separately.
    await field(page, "Message Fern").fill("half a thought");

    await remove(deleted);
    const waiting = page.getByRole("alertdialog", { name: "Failed to send message" });
    await expect(waiting).toContainText("This chat was deleted.");
    await expect(waiting).toContainText("are you there?");
    await waiting.getByRole("button", { name: "Copy" }).click();
    // The click doesn't wait for the clipboard to be written, hence the polling.
    await expect.poll(() => copied(page)).toBe("are you there?");

    await expect(page.getByRole("alert")).toContainText("This chat was deleted.");
    await expect(page.getByRole("textbox")).toHaveCount(0);
    await button(page, "Copy").click();
    await expect.poll(() => copied(page)).toBe("half a thought");

    await button(page, "are you there?. Not sent").click({ button: "right" });
    const options = page.getByRole("alertdialog", { name: "Not sent" });
    // A list compares number and order too, so an additional button, such as one to send again,
    // would fail here.
    await expect(options.getByRole("button")).toHaveText(["Copy", "Delete", "Cancel"]);
    await options.getByRole("button", { name: "Delete" }).click();
    await expect(page.getByText(/Not sent/)).toBeHidden();
    await button(page, "Back").click();
    await expect(button(page, /^Ada/)).toBeVisible();
  });
}

test("a message to a space that was deleted while the app was closed comes back", async ({
  page,
  server,
}) => {
  const remove = await waitInOtherSpace(page, server);
  // Leaving the app's page unloads it, so it can't notice the deletion as it happens. What the
  // browser stored for it remains for the next start.
  await page.goto("about:blank");

  await remove("space");
  await page.goto("/");
  const waiting = page.getByRole("alertdialog", { name: "Failed to send message" });
  await expect(waiting).toContainText("are you there?");
  await waiting.getByRole("button", { name: "Delete" }).click();
  // Deleting must also clear the stored copy, not just close the dialog.
  await expect.poll(() => everythingStored(page)).not.toContain("are you there?");
});

test("an answer in the making can be copied when the question is answered elsewhere", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await button(page, "Ada").click();
  await sendFirst(page, "ask");
  await field(page, "Answer").fill("The one with the old har");

  const call = await otherDevice(server);
  const { current } = await call("spaces/list");
  const { id: botId } = current.bots.find(({ name }: { name: string }) => name === "Ada");
  const { messages }: { messages: ThreadMessage[] } = await call("threads/get", { botId });
  // The question is the message with a block of kind "ask". Its `runId` and `id` tell the server
  // which question is being answered.
  const asked = messages.find(({ blocks }) => blocks.some(({ kind }) => kind === "ask"))!;
  const target = { botId, runId: asked.runId, messageId: asked.id };
  await call("threads/answer", { ...target, answer: "Porto" });
  await expect(page.getByText("Answered: Porto")).toBeVisible();
  await expect(page.getByText("The one with the old har")).toBeVisible();
  await button(page, "Copy").click();
  expect(await copied(page)).toBe("The one with the old har");
});

/**
 * Only the steps differ between versions: name and description stay the same, so a comparison of
 * contents turns on "Cut." against "Cut twice.".
 */
const skillOf = (steps: string) => `---\nname: roses\ndescription: Prunes.\n---\n${steps}`;

test("a skill that was changed elsewhere is replaced only after a warning", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  const call = await otherDevice(server);
  const { id: skillId } = await call("agentSkills/create", { content: skillOf("Cut.") });
  await page.goto(`/skill?id=${skillId}`);
  await field(page, "SKILL.md").fill(skillOf("Cut twice."));
  // This comes after the page has loaded "Cut.", so the page's edit rests on a version that the
  // server no longer has.
  await call("agentSkills/update", { skillId, content: skillOf("Cut, then water.") });

  await button(page, "Save").click();
  await expect(page.getByRole("alert")).toContainText("changed elsewhere meanwhile");
  // The first Save must have written nothing: the server still holds the other device's text,
  // while the field keeps "Cut twice.". The second Save, after the warning, replaces it.
  await expect
    .poll(async () => (await call("agentSkills/get", { skillId })).content)
    .toBe(skillOf("Cut, then water."));
  await expect(field(page, "SKILL.md")).toHaveValue(skillOf("Cut twice."));
  await button(page, "Save").click();
  await expect(button(page, "Save")).toBeDisabled();
  await expect
    .poll(async () => (await call("agentSkills/get", { skillId })).content)
    .toBe(skillOf("Cut twice."));
});

test("a saved listening mode leaves the guidance that another device has written", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  const call = await otherDevice(server);
  // Fetches the conversation anew at each call, so it can be polled for what is stored.
  const room = async () => (await call("spaces/list")).current.externalConversations[0];
  const { id, teamChatAmbientEnabled, automatedSenderPolicies } = await room();
  // Sends back the mode and policies read at the start, so that the guidance is the only thing it
  // changes.
  const write = (teamChatRules: string) =>
    call("externalConversations/updatePolicy", {
      externalConversationId: id,
      teamChatAmbientEnabled,
      automatedSenderPolicies,
      teamChatRules,
    });
  await page.goto(`/team-conversation?conversationId=${id}`);
  await button(page, "Mentions only").click();
  // The page was loaded before this guidance existed. Saving the mode must not put the older
  // guidance back, and no warning is due as the two changes touch different settings.
  await write("Only about releases");
  await button(page, "Save").click();
  await expect(button(page, "Save")).toBeHidden();
  await expect.poll(room).toMatchObject({
    teamChatAmbientEnabled: false,
    teamChatRules: "Only about releases",
  });

  // Loads the page afresh, so that it starts from "Only about releases". This time both sides
  // change the guidance, and the first Save must warn instead of overwriting "Only about outages".
  await page.goto(`/team-conversation?conversationId=${id}`);
  await page.getByLabel("Room guidance").fill("Only on Mondays");
  await write("Only about outages");
  await button(page, "Save").click();
  await expect(page.getByRole("alert")).toContainText("changed elsewhere meanwhile");
  await button(page, "Save").click();
  await expect(button(page, "Save")).toBeHidden();
  await expect.poll(room).toMatchObject({ teamChatRules: "Only on Mondays" });
});

test("whose session is ended elsewhere comes to the sign-in, and leaves nothing on the page", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await button(page, "Ada").click();
  await sendFirst(page, "hi");
  // Checks for presence, not visibility, as a live region may be there for screen readers alone.
  // It also proves that the text was on the page before the sign-out.
  await expect(page.locator("[aria-live]", { hasText: "Ada: Hi! Write help" })).toBeAttached();
  const token = await page.evaluate(() => localStorage.getItem("secure.velmorix.session_token"));
  const headers = { authorization: `Bearer ${token}` };
  // Sent outside the app's own code, so the app has to find out by itself that its session has
  // ended.
  await page.request.post("/api/auth/sign-out", { headers, data: {} });
  await page.getByRole("heading", { name: "Sign in to Velmorix" }).waitFor();
  // `textContent` includes hidden text, so a leftover live region would be caught as well. It is
  // read just once, which is why the sign-in heading is awaited first.
  expect(await page.locator("body").textContent()).not.toContain("Write help");
});
