import { once } from "node:events";
import { writeFileSync } from "node:fs";
import { createServer } from "node:http";
import { join } from "node:path";
import type { Page } from "@playwright/test";
import { expect, sendFirst, signUp, stopLongTimers, test } from "./app.ts";

const diagrams = (page: Page) => page.getByRole("img", { name: "Diagram" });
const pageOf = (page: Page, index = 0) =>
  diagrams(page).nth(index).frameLocator("iframe").frameLocator("iframe");

/** Opens a chat in which the bot has written these diagrams, each in a message. */
async function openWith(page: Page, sources: string[]) {
  await page.context().route("**/rpc/threads/get", async (route) => {
    const { json } = await (await route.fetch()).json();
    const messages = sources.map((source, seq) => ({
      ...json.messages[0],
      id: `m${seq}`,
      seq,
      role: "bot",
      blocks: [{ kind: "text", text: `\`\`\`mermaid\n${source}\n\`\`\`` }],
    }));
    await route.fulfill({ json: { json: { ...json, messages } } });
  });
  await page.getByRole("button", { name: /^Milo/ }).click();
}

/** Another site, which notes whatever reaches it. */
async function otherSite() {
  const requests: string[] = [];
  const site = createServer((request, response) => {
    requests.push(request.url ?? "");
    response.end();
  });
  await once(site.listen(0, "127.0.0.1").unref(), "listening");
  return { url: `http://127.0.0.1:${Object(site.address()).port}`, requests };
}

test.beforeEach(async ({ page, server }) => {
  await stopLongTimers(page); // after 20 seconds a diagram would be given up
  await signUp(page, server);
});
test.afterEach(({ context }) => context.unrouteAll({ behavior: "ignoreErrors" }));

test("a diagram is drawn, and drawn again in the dark", async ({ page }) => {
  await page.getByRole("button", { name: /^Ada/ }).click();
  await sendFirst(page, "diagram");
  await expect(pageOf(page).getByText("Outbox")).toHaveCSS("fill", "rgb(0, 0, 0)");
  await expect(page.getByText("flowchart LR")).toBeHidden();
  await expect(diagrams(page)).toHaveAccessibleName(/^Diagram: .*Outbox/);
  await page.emulateMedia({ colorScheme: "dark" });
  await expect(pageOf(page).getByText("Outbox")).toHaveCSS("fill", "rgb(255, 255, 255)");
});

test("a diagram that is broken or too tall shows its code", async ({ page }) => {
  const steps = Array.from({ length: 130 }, (_, step) => `s${step}`).join(" --> ");
  await openWith(page, [`flowchart TD\n${steps}`, "flowchart LR\n--> [", 'pie\n"Good": 1']);
  await expect(pageOf(page).getByText("Good")).toBeVisible();
  await expect(page.locator("iframe")).toHaveCount(1);
  await expect(page.getByText("flowchart TD")).toHaveCount(1);
  await expect(page.getByText("flowchart LR")).toHaveCount(1);
});

test("without the renderer the code stays", async ({ page, context }) => {
  // A diagram's page runs in a process of its own, and a route now and then misses its first request.
  await context.route("**/mermaid-diagram-*.js", async (route) => {
    const script = await (await route.fetch()).text();
    const body = script.replace("/mermaid.js", "/gone.js");
    await route.fulfill({ contentType: "text/javascript", body });
  });
  const framed = page.waitForEvent("frameattached");
  await openWith(page, ["flowchart LR\na --> b"]);
  await framed;
  await expect(page.locator("iframe")).toHaveCount(0);
  await expect(page.getByText("flowchart LR")).toBeVisible();
});

test("a diagram at which the app ended waits for a press", async ({ page, context }) => {
  const days =
    "gantt\ndateFormat YYYY-MM-DD\nexcludes 2024-01-01\nsection A\nt :2000-01-01, 5000000d";
  const small = 'pie\n"Good": 1';
  await openWith(page, [days]);
  await expect(page.locator("iframe")).toHaveCount(1);
  const crash = page.waitForEvent("crash");
  const browser = await context.newCDPSession(page);
  browser.send("Page.crash").catch(() => {});
  await crash;
  await page.close();

  const next = await context.newPage();
  await next.goto("/");
  await openWith(next, [small, days]);
  await expect(pageOf(next).getByText("Good")).toBeVisible();
  await expect(next.locator("iframe")).toHaveCount(1);
  await next.getByRole("button", { name: "Show Diagram" }).click();
  await expect(next.locator("iframe")).toHaveCount(2);
  await expect(next.getByText("excludes 2024-01-01")).toBeVisible();
});

test("a file dropped on a diagram is attached", async ({ page, server }) => {
  await page.getByRole("button", { name: /^Ada/ }).click();
  await sendFirst(page, "diagram");
  await pageOf(page).getByText("Outbox").waitFor();
  const file = join(server.folder, "plan.txt");
  writeFileSync(file, "the plan");
  const { x, y, height } = (await diagrams(page).boundingBox())!;
  const browser = await page.context().newCDPSession(page);
  const drag = (type: "dragEnter" | "dragOver" | "drop", at: number) =>
    browser.send("Input.dispatchDragEvent", {
      type,
      x: x + 40,
      y: at,
      data: { items: [], files: [file], dragOperationsMask: 1 },
    });
  await drag("dragEnter", y - 10);
  await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn))));
  await drag("dragOver", y + height / 2);
  await drag("drop", y + height / 2);
  await page.getByRole("button", { name: "Remove plan.txt" }).waitFor();
  await page.mouse.move(x, y);
  await pageOf(page).getByText("Outbox").click();
});

test("a hostile diagram loads nothing, runs nothing and leads nowhere", async ({ page }) => {
  const { url, requests } = await otherSite();
  const settings = { securityLevel: "loose", themeCSS: `* { background: url(${url}/css) }` };
  const breakOut = `</script><script>location = '${url}/script'</script><!--<script>`;
  await openWith(page, [
    `flowchart LR\na@{ img: "${url}/picture" }`,
    `%%{init: ${JSON.stringify(settings)}}%%
flowchart LR
%% ${breakOut}
a[Press] --> b["<img src='${url}/label' onerror='location=1'>"]
click a "${url}/link"`,
  ]);
  await expect(page.locator("iframe")).toHaveCount(1); // the picture's diagram has failed
  await pageOf(page).getByText("Press").click();
  await pageOf(page).getByText("Press").click();
  expect(requests).toEqual([]);
  expect(page.context().pages()).toHaveLength(1);
});

test("a script that got into a diagram's page would reach nothing", async ({ page, server }) => {
  const { url, requests } = await otherSite();
  await openWith(page, ["flowchart LR\na --> b"]);
  const drawing = pageOf(page).locator("svg");
  await drawing.waitFor();
  const reached = await drawing.evaluate(
    async (_svg, [site, service]) => {
      const attempts = {
        storage: () => localStorage.length,
        database: () => indexedDB.open("a"),
        cookie: () => document.cookie,
        app: () => top?.localStorage.length,
        frameAround: () => parent.document.title,
        service: () => fetch(`${service}/rpc/health`, { mode: "no-cors" }),
        site: () => fetch(`${site}/fetch`, { mode: "no-cors" }),
        window: () => open(`${site}/window`)!.closed,
        leaveApp: () => (top!.location.href = `${site}/top`),
        leaveFrame: () => (parent.location.href = `${site}/parent`),
      };
      const names = [];
      for (const [name, attempt] of Object.entries(attempts)) {
        try {
          await attempt();
          names.push(name);
        } catch {}
      }
      return names;
    },
    [url, server.url],
  );
  expect(reached).toEqual([]);

  await drawing.evaluate(
    (_svg, site) => void setTimeout(() => location.assign(`${site}/self`)),
    url,
  );
  await expect(drawing).toBeHidden();
  expect(requests).toEqual([]);
});
