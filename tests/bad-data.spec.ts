/*
 * Spoils what the service answers on its way to the browser and checks that the app confines the
 * damage. Each test signs up first, then puts a changed answer in the place of a real one and
 * opens the chat or reloads the inbox, since only a new request meets the change. The expectations
 * pair what is broken with something sound beside it, which has to stay usable.
 */
import type { Page } from "@playwright/test";
import type { SpaceNavigation } from "#contract/bots/spaces.ts";
import { MessageBlock } from "#contract/messages/blocks.ts";
import type { ThreadSnapshot } from "#contract/messages/message.ts";
import { everythingStored, expect, signUp, test } from "./app.ts";

const chat = (page: Page, name: string) =>
  page.getByRole("button", { name: new RegExp(`^${name}`) });

/**
 * Ties each procedure to its output, so that the change given to spoil is typed by the procedure's
 * name.
 */
interface Outputs {
  "threads/get": ThreadSnapshot;
  "spaces/list": SpaceNavigation;
}

/** The service answers, and the test spoils its answer on the way. */
async function spoil<Name extends keyof Outputs>(
  page: Page,
  procedure: Name,
  change: (output: Outputs[Name]) => unknown,
) {
  // Drops the change made before, so that calling this again for the same procedure replaces it
  // and doesn't pile up handlers.
  await page.unroute(`**/rpc/${procedure}`);
  await page.route(`**/rpc/${procedure}`, async (route) => {
    // The real answer is taken out of its json envelope, changed, and put into a new one. The rest
    // of the app's requests reach the service as usual.
    const { json } = await (await route.fetch()).json();
    await route.fulfill({ json: { json: change(json) } });
  });
}

/**
 * Puts these messages in place of the thread's own and adds a sound one at the end. A message's
 * own fields come last and win over the defaults: the third gets id m2 and seq 2 unless it brings
 * others.
 */
const withMessages = (messages: object[]) => (thread: ThreadSnapshot) => ({
  ...thread,
  messages: [...messages, { blocks: [{ kind: "text", text: "Still here" }] }].map(
    (message, seq) => ({
      id: `m${seq}`,
      threadId: thread.threadId,
      seq,
      role: "bot",
      createdAt: "2026-01-01T10:00:00Z",
      ...message,
    }),
  ),
});

test.beforeEach(({ page, server }) => signUp(page, server));
// A request may still be in a handler when a test ends; its errors are ignored, so that they don't
// fail a test that has passed.
test.afterEach(({ page }) => page.unrouteAll({ behavior: "ignoreErrors" }));

test("a message that can't be rendered is one line, and the chat stands", async ({ page }) => {
  // Four messages, hence four lines below: a null among the blocks, null for the whole list, a
  // text that is a number, and a sound block beside a bad one.
  const blocks = [[null], null, [{ kind: "text", text: 5 }], [{ kind: "meta", text: "a" }, 5]];
  await spoil(page, "threads/get", withMessages(blocks.map((each) => ({ blocks: each }))));
  await chat(page, "Milo").click();
  await expect(page.getByText("This message can’t be shown.")).toHaveCount(4);
  await expect(page.getByText("Still here")).toBeVisible();
});

test("no field of any block fells a chat", async ({ page }) => {
  // Each field is wrong alone, beside the texts that the border asks for.
  const sound = {
    text: "a",
    name: "a",
    title: "a",
    farewell: "a",
    provider: "a",
    steps: [],
    items: [],
  };
  for (const wrong of [null, 5, {}, [null]]) {
    // The spoiled field is written last, so it also replaces kind itself when its turn comes. The
    // fields are read from the schema, so a new kind of block is covered without a change here.
    const blocks = MessageBlock.options.flatMap(({ shape }) =>
      Object.keys(shape).map((field) => ({ ...sound, kind: shape.kind.value, [field]: wrong })),
    );
    const fields = ["role", "botId", "runId", "callId", "createdAt", "replyPreview", "replyQuote"];
    // Each block comes three times: from the bot, from the user as a reply to that first one, and
    // with a callId. The fields of the message itself are then spoiled around a sound block.
    const messages = [
      ...blocks.flatMap((block, index) => [
        { blocks: [block], id: `b${index}` },
        { blocks: [block], role: "user", replyToMessageId: `b${index}` },
        { blocks: [block], callId: `c${index}` },
      ]),
      ...fields.map((field) => ({ blocks: [{ kind: "text", text: "a" }], [field]: wrong })),
      { blocks: [{ kind: "text", text: JSON.stringify({ wrong }) }] },
    ];
    await spoil(page, "threads/get", withMessages(messages));
    await chat(page, "Milo").click();
    // The last message names this round's wrong value, such as {"wrong":5}, so a chat left over
    // from the round before can't satisfy the check.
    await expect(page.getByRole("article", { name: JSON.stringify({ wrong }) })).toBeVisible();
    await page.goBack();
  }
});

const actions = ["allow", "deny"].map((id) => ({ id, label: id }));

test("an approval shows all of a long address", async ({ page }) => {
  const target = "accounts.payable.department@example.com.elsewhere.example";
  const approval = { kind: "tool", tool: { name: "send_email" }, target };
  const ask = { kind: "ask", text: "Allow?", approvalEffectId: "e", approval, actions };
  await spoil(page, "threads/get", withMessages([{ blocks: [ask] }]));
  await chat(page, "Milo").click();
  // A ratio of 1 asks for the whole element in the viewport, so an address cut off by the edge
  // fails.
  await expect(page.getByText(target)).toBeInViewport({ ratio: 1 });
});

test("a command is drawn in the order in which it runs, and its Hebrew words can be read", async ({
  page,
}) => {
  const detail = "אב rm ~ # גד";
  const ask = { kind: "ask", text: "Run it?", approvalEffectId: "e", detail, actions };
  await spoil(page, "threads/get", withMessages([{ blocks: [ask] }]));
  await chat(page, "Milo").click();
  // The text in the DOM is the same however it is drawn, so the order on the screen is found by
  // measuring each character's left edge.
  const drawn = await page.getByText(detail).evaluate((element) => {
    const letters: { letter: string; left: number }[] = [];
    const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
    for (let text = texts.nextNode(); text; text = texts.nextNode()) {
      // Array.from counts code points and a range counts UTF-16 units. The two agree here because
      // every character of the command is a single unit.
      Array.from(text.nodeValue ?? "", (letter, index) => {
        const range = document.createRange();
        range.setStart(text, index);
        range.setEnd(text, index + 1);
        letters.push({ letter, left: range.getBoundingClientRect().left });
      });
    }
    const inSight = letters.toSorted((one, other) => one.left - other.left);
    return inSight.map(({ letter }) => letter).join("");
  });
  // Each Hebrew word is reversed, since it runs from right to left, but the words, rm and the
  // signs keep the order in which they were typed.
  expect(drawn).toBe("בא rm ~ # דג"); // from left to right, whatever this line looks like
});

test("a snapshot that can't be used is a failed load", async ({ page }) => {
  await spoil(page, "threads/get", (thread: object) => ({ ...thread, messages: null }));
  await chat(page, "Milo").click();
  await expect(page.getByText("Something went wrong. Try again.")).toBeVisible();
  await expect(page.getByRole("textbox", { name: "Message Milo" })).toBeVisible();
});

test("a bad row of the inbox fails alone, and a bad list is never saved", async ({ page }) => {
  await spoil(page, "spaces/list", ({ current, spaces }: SpaceNavigation) => ({
    spaces,
    current: {
      ...current,
      bots: current.bots.map((bot) => (bot.name === "Milo" ? { ...bot, preview: null } : bot)),
      groups: current.groups.map((group) => ({ ...group, members: null })),
    },
  }));
  await page.reload();
  // One line is Milo's row and the other is the group's, whose members are null.
  await expect(page.getByText("This chat can’t be shown.")).toHaveCount(2);
  await expect(chat(page, "Ada")).toBeVisible();
  // The sound list has to be stored before the next answer is spoiled, or the last check would
  // have nothing to find.
  await expect.poll(() => everythingStored(page)).toContain("Ada"); // it is saved at rest

  await spoil(page, "spaces/list", (navigation: object) => ({
    ...navigation,
    spaces: [{ id: "a" }],
  }));
  await page.reload();
  await expect(page.getByText("Something went wrong. Try again.")).toBeVisible();

  // Playwright tries the newest route first, so this cuts off the spoiled list as well. With every
  // procedure out of reach, Ada can only come from what was saved.
  await page.route("**/rpc/**", (route) => route.abort());
  await page.reload();
  await expect(chat(page, "Ada")).toBeVisible();
});
