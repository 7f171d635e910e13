import { openWebPage, signUp, test, webPage } from "./app.ts";

// As in a browser that gives frames no process of their own.
const features = "IsolateSandboxedIframes,IsolateOrigins,site-per-process";
test.use({
  launchOptions: {
    executablePath: process.env["CHROMIUM"],
    args: [`--disable-features=${features}`, "--disable-site-isolation-trials"],
  },
});

test("a page that has frozen the app waits for a press, and asks for no other", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  const endless = `<button onclick="console.log('stuck'); for (;;);">Begin</button>`;
  const shown = await openWebPage(page, endless);
  await shown.getByText("Begin").waitFor();
  await page.reload();
  const stuck = page.waitForEvent("console", (message) => message.text() === "stuck");
  shown
    .getByText("Begin")
    .click()
    .catch(() => {});
  await stuck;
  await page.close();

  const next = await page.context().newPage();
  await next.goto(page.url());
  await next.getByRole("button", { name: "Show", exact: true }).click();
  await webPage(next).getByText("Begin").waitFor();
  await next.reload();
  await webPage(next).getByText("Begin").waitFor();
});
