/*
 * Presses a control twice in quick succession and checks that the second half doesn't hit what the
 * first half brought up. Each entry in `cases` says how to get to a control, how to press it and
 * what it leads to, and the loop makes a test of each. `pressTwice` sends the halves straight to
 * the browser with timestamps of its own, so a slow page can't turn a double press into two single
 * ones. The last two tests cover the opposite: presses that are far enough apart, or on something
 * that stays, both count.
 */
import type { CDPSession, Locator, Page } from "@playwright/test";
import { expect, groupOttoAndMilo, sendFirst, signUp, test, type TestServer } from "./app.ts";
import { scriptSpeech } from "./audio.ts";

const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true }).last();
const composer = (page: Page) => page.getByRole("textbox", { name: /^Message/ });
const answer = (page: Page, name: string) =>
  page.getByRole("alertdialog").getByRole("button", { name });
/**
 * Matches only while the control has the focus, so an assertion on it also waits for the focus to
 * arrive.
 */
const focused = (page: Page, control: Locator) => control.and(page.locator(":focus"));
const openChat = (page: Page) => button(page, /^Ada/).click();

/**
 * One press and its release. `timestamp` is in seconds, as the DevTools protocol wants it, and
 * `count` is 1 for the first half and 2 for the second.
 */
interface Half {
  browser: CDPSession;
  x: number;
  y: number;
  count: number;
  timestamp: number;
}

const means = {
  // Sent over the protocol, since Playwright's own mouse takes no timestamp.
  async mouse({ browser, timestamp, x, y, count: clickCount }: Half) {
    const mouse = { timestamp, x, y, clickCount, button: "left" } as const;
    await browser.send("Input.dispatchMouseEvent", { type: "mousePressed", ...mouse });
    await browser.send("Input.dispatchMouseEvent", { type: "mouseReleased", ...mouse });
  },
  async finger({ browser, timestamp, x, y }: Half) {
    // A touch has no click count to send; time and place are what tie the two halves together.
    const touch = { timestamp, touchPoints: [{ x, y }] };
    await browser.send("Input.dispatchTouchEvent", { type: "touchStart", ...touch });
    await browser.send("Input.dispatchTouchEvent", {
      type: "touchEnd",
      timestamp,
      touchPoints: [],
    });
  },
  async Return({ browser, timestamp }: Half) {
    const key = { timestamp, key: "Enter", code: "Enter", windowsVirtualKeyCode: 13 };
    // The text makes the browser also fire a keypress, without which Enter would neither press a
    // button nor add a line.
    await browser.send("Input.dispatchKeyEvent", { type: "keyDown", text: "\r", ...key });
    await browser.send("Input.dispatchKeyEvent", { type: "keyUp", ...key });
  },
};

/** To the browser there is so much time between the halves, however long the page takes for the first. */
async function pressTwice(
  page: Page,
  press: keyof typeof means,
  control: Locator,
  afterFirst: () => Promise<unknown>,
  ms = 200,
) {
  // A key goes to whatever has the focus, so the control needs it first; the second Enter then
  // goes to wherever the focus is by that time.
  if (press === "Return") await control.focus();
  else await control.click({ trial: true }); // it has come to rest
  // Measured once, before the first half. The second lands on the same point, whatever lies there
  // by then.
  const box = await control.boundingBox();
  if (!box) throw new Error("There is nothing to press");
  const browser = await page.context().newCDPSession(page);
  const half = { browser, x: box.x + box.width / 2, y: box.y + box.height / 2 };
  // With 200 ms the second half is stamped 0.2 seconds after this, even if `afterFirst` took three
  // seconds.
  const timestamp = Date.now() / 1000;
  await means[press]({ ...half, count: 1, timestamp });
  // The second half must wait for the outcome of the first, or it would land on the old control
  // and prove nothing.
  await afterFirst();
  await means[press]({ ...half, count: 2, timestamp: timestamp + ms / 1000 });
}

interface Case {
  by: keyof typeof means;
  /**
   * Left out where the control is already there after signing up.
   */
  open?: (page: Page, server: TestServer) => Promise<unknown>;
  control: (page: Page) => Locator;
  /** The first half leads to it, and the second leaves it alone. */
  leadsTo: (page: Page) => Locator;
}

const signedOut = async (page: Page) => {
  // Each test begins signed up, so these cases first drop what the browser has stored and then
  // load the page for signing in.
  await page.evaluate(() => localStorage.clear());
  await page.goto("/sign-in");
  await page.getByRole("textbox", { name: "Email" }).fill("eve@example.com");
};

/**
 * The keys become the names of the tests, and "Remove a.txt" is also looked up by its key further
 * down.
 */
const cases: Record<string, Case> = {
  Continue: {
    by: "mouse",
    open: signedOut,
    control: (page) => button(page, "Continue"),
    leadsTo: (page) => focused(page, page.getByRole("textbox", { name: "Code" })),
  },
  "Sign in": {
    by: "finger",
    open: signedOut,
    control: (page) => button(page, "Sign in"),
    leadsTo: (page) => button(page, "Sign up"),
  },
  "Delete group": {
    by: "Return",
    async open(page) {
      await groupOttoAndMilo(page);
      await button(page, "Otto, Milo, Group settings").click();
    },
    control: (page) => button(page, "Delete group"),
    leadsTo: (page) => answer(page, "Delete"),
  },
  "a link": {
    by: "Return",
    async open(page) {
      await openChat(page);
      await sendFirst(page, "[here](https://example.com)");
    },
    control: (page) => page.getByRole("link", { name: "here" }).last(),
    leadsTo: (page) => answer(page, "Open"),
  },
  "House Mini": {
    by: "finger",
    open: (page) => page.goto("/models"),
    control: (page) => button(page, /^House Mini/),
    leadsTo: (page) => button(page, "Example Judge (Example Models)"),
  },
  Language: {
    by: "mouse",
    open: (page) => page.goto("/account"),
    control: (page) => button(page, /^Language/),
    leadsTo: (page) => focused(page, page.getByRole("main").filter({ hasText: "Deutsch" })),
  },
  "purchase, Ask": {
    by: "Return",
    open: (page) => page.goto("/approvals"),
    control: (page) => button(page, /^purchase/),
    leadsTo: (page) => page.getByRole("menuitem", { name: "Remove" }),
  },
  "Complete …": {
    by: "finger",
    async open(page) {
      await openChat(page);
      await button(page, "Ada, Chat settings").click();
    },
    control: (page) => page.getByRole("checkbox").first(),
    leadsTo: (page) => page.getByRole("checkbox", { name: /^Complete Summarise/ }),
  },
  "Remove a.txt": {
    by: "mouse",
    async open(page) {
      await openChat(page);
      await button(page, "Attach file").click();
      const chooser = page.waitForEvent("filechooser");
      await page.getByRole("menuitem", { name: "File" }).click();
      // Two files, so that there is another one left for the second half to spare.
      const files = ["a.txt", "b.txt"].map((name) => ({
        name,
        mimeType: "text/plain",
        buffer: Buffer.from(name),
      }));
      await (await chooser).setFiles(files);
    },
    control: (page) => button(page, "Remove a.txt"),
    leadsTo: (page) => button(page, "Remove b.txt"),
  },
  "Hang up": {
    by: "mouse",
    async open(page) {
      await scriptSpeech(page);
      await page.reload();
      await openChat(page);
      await button(page, "Call").click();
      await button(page, /^This device/).click();
      await expect(button(page, "Hear a sample")).toBeEnabled();
      await page.goBack();
      await button(page, "Call").click();
      await button(page, "Hang up").waitFor();
      await page.goBack();
      // The call's card lies over the chats: here, over the row of one.
      const card = await button(page, "Hang up").boundingBox();
      const row = await button(page, /^Otto/).boundingBox();
      // The wheel acts on what is under the pointer, so the pointer goes over the chats first.
      // With the row at 700 and the card at 100, the list scrolls by 600 and the row comes to lie
      // under the card.
      await page.mouse.move(200, 500);
      await page.mouse.wheel(0, row!.y - card!.y);
    },
    control: (page) => button(page, "Hang up"),
    leadsTo: (page) => button(page, "Account"),
  },
  "Edit name": {
    by: "finger",
    open: (page) => page.goto("/account"),
    control: (page) => button(page, "Edit name"),
    leadsTo: (page) => focused(page, page.getByRole("textbox", { name: "Name" })),
  },
  Create: {
    by: "mouse",
    control: (page) => button(page, "Create"),
    leadsTo: (page) => button(page, "New group chat"),
  },
  "Bot actions": {
    by: "mouse",
    open: openChat,
    control: (page) => button(page, "Bot actions"),
    leadsTo: (page) =>
      page.getByRole("dialog", { name: "Bot actions" }).getByRole("button").first(),
  },
  "Attach file": {
    by: "mouse",
    open: openChat,
    control: (page) => button(page, "Attach file"),
    leadsTo: (page) => page.getByRole("menuitem", { name: "File" }),
  },
  "Send, for the first time": {
    by: "mouse",
    async open(page) {
      await openChat(page);
      await composer(page).fill("hi");
    },
    control: (page) => button(page, "Send"),
    leadsTo: (page) => answer(page, "Allow"),
  },
  "Open image": {
    by: "finger",
    async open(page) {
      await openChat(page);
      await sendFirst(page, "image");
    },
    control: (page) => button(page, "Open image sunset.png"),
    leadsTo: (page) => button(page, "Close image"),
  },
  Stop: {
    by: "mouse",
    async open(page) {
      await openChat(page);
      await sendFirst(page, "long");
      // The press has to fall while the answer is still being written, which is when there is
      // something to stop.
      await expect(button(page, "Stop")).toBeEnabled();
    },
    control: (page) => button(page, "Stop"),
    // The name alone isn't enough: the button must also have ceased to be busy.
    leadsTo: (page) => button(page, "Call").and(page.locator(":not([aria-busy=true])")),
  },
  Back: {
    by: "finger",
    open: openChat,
    control: (page) => button(page, "Back"),
    leadsTo: (page) => button(page, "Account"),
  },
};

test.beforeEach(({ page, server }) => signUp(page, server));

for (const [name, { by, open, control, leadsTo }] of Object.entries(cases)) {
  test(`"${name}", pressed twice by ${by}, does what a single press does`, async ({
    page,
    server,
  }) => {
    await open?.(page, server);
    // toBeEnabled retries until the element exists and is enabled, so this also waits for a new
    // screen or dialog.
    await pressTwice(page, by, control(page), () => expect(leadsTo(page)).toBeEnabled());
    // A trial click waits until the element is visible, at rest and not covered, but doesn't press
    // it. It fails if the second half closed it or opened something on top.
    await leadsTo(page).click({ trial: true });
  });
}

test("one thing after another is removed at an even pace", async ({ page, server }) => {
  const { open, control, leadsTo } = cases["Remove a.txt"]!;
  await open?.(page, server);
  // The same control as in the case above, but 450 ms apart instead of 200. Here the second half
  // counts too: a.txt goes first, then b.txt.
  await pressTwice(page, "mouse", control(page), () => expect(leadsTo(page)).toBeEnabled(), 450);
  await expect(leadsTo(page)).toHaveCount(0);
});

test("what stays takes both presses", async ({ page }) => {
  await openChat(page);
  // Each Enter adds a line to the field: one after the first half, two at the end.
  await pressTwice(page, "Return", composer(page), () => expect(composer(page)).toHaveValue("\n"));
  await expect(composer(page)).toHaveValue("\n\n");

  await sendFirst(page, "one");
  // A double click on text must still select the word.
  await page.getByText("one", { exact: true }).dblclick();
  expect(await page.evaluate(() => getSelection()?.toString().trim())).toBe("one");

  await button(page, "Ada, Chat settings").click();
  const notice = page.getByRole("switch").first();
  const isOn = await notice.isChecked();
  // Two presses bring the switch back to where it was, just as none would. The check in between
  // shows that the first one took effect.
  await pressTwice(page, "finger", notice, () => expect(notice).toBeChecked({ checked: !isOn }));
  await expect(notice).toBeChecked({ checked: isOn });
});
