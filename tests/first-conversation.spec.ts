import type { Page } from "@playwright/test";
import { expect, pressGuarded, send, sendFirst, signInByCode, signUp, test } from "./app.ts";

const openAda = (page: Page) => page.getByRole("button", { name: "Ada" }).click();
/** A message is named by who wrote it and what it says. */
const message = (page: Page, name: string) =>
  page.getByRole("article", { name, exact: name.startsWith("You ") });

test("a message gets its reply, and both are there after a reload", async ({ page, server }) => {
  await signUp(page, server);
  await openAda(page);
  await sendFirst(page, "hi");
  await expect(message(page, "You hi")).toHaveCount(1);
  await expect(message(page, "Hi! Write help")).toHaveCount(1);

  await send(page, "long");
  await expect(message(page, "Part 1")).toBeVisible();
  await page.reload(); // in the middle of the reply
  await expect(message(page, "Part 24")).toHaveCount(1);
  await expect(message(page, "You long")).toHaveCount(1);
  await expect(message(page, "Hi! Write help")).toHaveCount(1);
});

test("a second device sees the same thread live", async ({ browser, page, server }) => {
  await signUp(page, server);
  await openAda(page);
  const context = await browser.newContext({ baseURL: server.url });
  const other = await context.newPage();
  await other.goto("/sign-in?mode=in");
  await signInByCode(other, server);
  await openAda(other);
  await expect(message(other, "What can you do?")).toBeVisible();

  await sendFirst(page, "hello there");
  await expect(message(other, "You hello there")).toHaveCount(1);
  await expect(message(other, "Hi! Write help")).toHaveCount(1);
  await context.close();
});

test("a message waits for a server that is away, and then leaves by itself", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await openAda(page);
  await sendFirst(page, "hi");
  await expect(message(page, "Hi! Write help")).toHaveCount(1);

  await server.stop();
  await send(page, "are you there?");
  await expect(page.getByText("are you there?")).toBeVisible();
  await expect(page.getByText(/Not sent/)).toBeVisible();
  await server.start();
  await expect(message(page, "Ada You said: “are you there?”")).toHaveCount(1);
  await expect(message(page, "You are you there?")).toHaveCount(1);
  await expect(page.getByText(/Not sent/)).toBeHidden();
});

test("a question is answered where it stands", async ({ page, server }) => {
  await signUp(page, server);
  await openAda(page);
  await sendFirst(page, "ask");
  await page.getByRole("textbox", { name: "Answer" }).fill("Oslo");
  await pressGuarded(page.getByRole("button", { name: "Send answer" }));
  await expect(message(page, "Oslo it is.")).toBeVisible();
});

test.describe("on a wide window", () => {
  test.use({ viewport: { width: 1200, height: 800 } });

  test("a chat can be written in at once, and the list beside it keeps up", async ({
    page,
    server,
  }) => {
    await signUp(page, server);
    await page.getByRole("button", { name: /^Otto.* unread/ }).click();
    await expect(page.getByRole("textbox", { name: "Message Otto" })).toBeFocused();
    await page.keyboard.type("hi");
    await page.keyboard.press("Control+Enter");
    await page.getByRole("button", { name: "Allow" }).click();
    await expect(
      page.getByRole("button", { name: /^Otto(?!.* unread).* Hi! Write help/ }),
    ).toBeVisible();
  });
});
