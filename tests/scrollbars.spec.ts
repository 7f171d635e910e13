/*
 * Checks in a real browser, with scrollbars that take up room, where bars appear and where they
 * don't. One test attaches a file and looks for a bar around it; the other swaps a chat's messages
 * for wide ones and measures the table, the diagram and the right edges of the rows.
 */
import { expect, signUp, test } from "./app.ts";

// As with a mouse on many systems, scrollbars take room.
test.use({
  // Playwright passes this flag to a headless browser. With it, bars would take no room and the
  // measurements below would find none.
  launchOptions: async ({ launchOptions }, use) =>
    use({ ...launchOptions, ignoreDefaultArgs: ["--hide-scrollbars"] }),
});

const words = "A text that is longer than a line, and longer still. ".repeat(3);
const cells = "| some more words here ".repeat(8);
const steps = Array.from({ length: 12 }, (_, step) => `s${step}[Step ${step}]`).join(" --> ");
const messages = [
  { kind: "text", text: words },
  { kind: "ask", text: words },
  { kind: "text", text: `${cells}\n${"|-".repeat(8)}\n${cells}` },
  { kind: "text", text: `\`\`\`mermaid\nflowchart LR\n${steps}\n\`\`\`` },
];

/** A frame is up to two pixels on each side. */
function standsBesideBar(element: Element) {
  // offsetWidth includes borders and a vertical bar, clientWidth neither. Borders of 2 pixels on
  // both sides differ by 4 and don't count; a bar of 15 does.
  for (let box = element.parentElement; box; box = box.parentElement) {
    if (box.offsetWidth - box.clientWidth > 4) return true;
  }
  return false;
}

test("what goes with the next message has no bar while there is room", async ({ page, server }) => {
  await signUp(page, server);
  await page.getByRole("button", { name: "Ada" }).click();
  await page.getByRole("button", { name: "Attach file" }).click();
  const picker = page.waitForEvent("filechooser");
  await page.getByRole("menuitem", { name: "File" }).click();
  await (
    await picker
  ).setFiles({ name: "a.txt", mimeType: "text/plain", buffer: Buffer.from("a") });
  expect(await page.getByText("a.txt").evaluate(standsBesideBar)).toBe(false);
});

test("what is wide scrolls by its own bar, and all ends at one edge", async ({ page, server }) => {
  await signUp(page, server);
  // Set before the chat is opened, so that its first load is caught. The server's reply keeps its
  // shape: each message is a copy of the first, with its own id, seq and block.
  await page.route("**/rpc/threads/get", async (route) => {
    const { json } = await (await route.fetch()).json();
    const shown = messages.map((block, seq) => ({
      ...json.messages[0],
      id: `m${seq}`,
      seq,
      role: "bot",
      blocks: [block],
    }));
    await route.fulfill({ json: { json: { ...json, messages: shown } } });
  });
  await page.getByRole("button", { name: /^Milo/ }).click();

  // The ancestor axis counts outwards, so [1] is the nearest one that can take focus.
  const table = page.getByRole("table").locator("xpath=ancestor::*[@tabindex=0][1]");
  const barOfTable = () =>
    table.evaluate((scroller) =>
      Math.round(scroller.getBoundingClientRect().height - scroller.clientHeight),
    );
  await expect.poll(barOfTable).toBeGreaterThan(0);

  const diagram = page.frameLocator("iframe").frameLocator("iframe").locator("#diagram");
  await diagram.getByText("Step 11").waitFor();
  // This runs inside the innermost frame, so innerHeight is that frame's: zero or less means that
  // the diagram's lower end is not cut off.
  const hidden = () =>
    diagram.evaluate((drawn) => drawn.getBoundingClientRect().bottom - innerHeight);
  await expect.poll(hidden).toBeLessThanOrEqual(0);

  const edges = await page
    .getByRole("article")
    .evaluateAll((rows) => rows.map((row) => Math.round(row.getBoundingClientRect().right)));
  expect(new Set(edges).size).toBe(1);
  await page.unrouteAll({ behavior: "ignoreErrors" });
});
