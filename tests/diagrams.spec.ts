import { once } from "node:events";
import { createServer } from "node:http";
import type { Page } from "@playwright/test";
import { expect, sendFirst, signUp, stopLongTimers, test } from "./app.ts";

const diagrams = (page: Page) => page.getByRole("img", { name: "Diagram" });
const pageOf = (page: Page, index = 0) =>
  diagrams(page).nth(index).frameLocator("iframe").frameLocator("iframe");

/** Opens a chat in which the bot has written these diagrams, each in a message. */
async function openWith(page: Page, sources: string[]) {
  await page.route("**/rpc/threads/get", async (route) => {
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
test.afterEach(({ page }) => page.unrouteAll({ behavior: "ignoreErrors" }));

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

test("without the renderer the code stays", async ({ page }) => {
  // A diagram's page runs in a process of its own, and a route now and then misses its first request.
  await page.route("**/mermaid-diagram-*.js", async (route) => {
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
