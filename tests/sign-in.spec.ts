/*
 * Takes people through the ways in and out of a session: signing up, codes and passwords, links
 * opened without a session, a custom server, and several tabs that compete for the app. The tests
 * act through the page and turn to the service where a page cannot help, to read the newest mail,
 * to stop it, or to end a session behind the app's back. Where a result depends on which tab wins,
 * they count the tabs in each state instead of naming one.
 */
import type { Locator } from "@playwright/test";
import {
  expect,
  holdRequests,
  sendFirst,
  signInByCode,
  signUp,
  signUpByHand,
  test,
} from "./app.ts";

test("somebody new signs up with a code and finds their chats", async ({ page, server }) => {
  await page.goto("/");
  await expect(page.getByRole("heading", { name: "Sign up for Velmorix" })).toBeVisible();
  await page.getByRole("textbox", { name: "Name" }).fill("Ada");
  await signInByCode(page, server);
  await expect(page.getByRole("button", { name: /^Milo/ })).toBeVisible();

  // The session has to outlast the page that began it.
  await page.reload();
  await expect(page.getByRole("button", { name: /^Milo/ })).toBeVisible();
});

test("on a phone on its side the main button is in sight", async ({ page }) => {
  await page.setViewportSize({ width: 740, height: 320 });
  await page.goto("/");
  // A ratio of 1 asks for the whole button; one cut off at the lower edge would fail.
  await expect(page.getByRole("button", { name: "Continue" })).toBeInViewport({ ratio: 1 });
});

test("a first script that gets lost is asked for again", async ({ page }) => {
  // Aborts the first request alone, so a second one gets through. The page has to make it without
  // a reload from the test.
  await page.route("**/_expo/**/index-*.js", (route) => route.abort(), { times: 1 });
  await page.goto("/");
  await expect(page.getByRole("heading", { name: "Sign up for Velmorix" })).toBeVisible();
});

test("a wrong turn says what to do next", async ({ page, server }) => {
  await page.goto("/sign-in?mode=in");
  const email = page.getByRole("textbox", { name: "Email" });
  await email.fill("ada");
  await email.press("Enter");
  await page.getByRole("button", { name: "Continue" }).click();
  await expect(page.getByRole("alert")).toHaveText("Enter a valid email");

  await email.fill("ada@example.com");
  await page.getByRole("textbox", { name: "Password" }).fill("wrong horse");
  // Names match by part unless `exact` is set, so a longer label that contains "Sign in" would be
  // found as well.
  const submit = page.getByRole("button", { name: "Sign in", exact: true });
  await submit.press("Enter");
  await expect(page.getByRole("alert")).toHaveText("Wrong email or password");
  // After a refusal the focus is still on the button, so someone at the keyboard can go on from
  // there.
  await expect(submit).toBeFocused();

  // With the service gone the request itself fails, which must read differently from a refusal by
  // a service that answers.
  await server.stop();
  await submit.click();
  await expect(page.getByRole("alert")).toHaveText("Could not reach the server");
});

for (const [session, token] of [
  ["without a session", ""],
  ["with a session that has ended", "ended"],
] as const) {
  test(`a link to a chat opened ${session} leads there after signing in, past a wrong code`, async ({
    page,
    server,
  }) => {
    await signUpByHand(page, server);
    await page.getByRole("button", { name: /^Milo/ }).click();
    const composer = page.getByRole("textbox", { name: "Message Milo" });
    await composer.waitFor();
    const chat = page.url();
    // Everything stored is cleared before the token is put in, so nothing kept from the sign-up
    // can help to find the chat again. The page in memory is replaced by the `goto` below.
    await page.evaluate((value) => {
      localStorage.clear();
      localStorage.setItem("secure.velmorix.session_token", value);
    }, token);

    await page.goto(chat);
    const email = page.getByRole("textbox", { name: "Email" });
    await email.fill("ada@example.com");
    await email.press("Enter");
    const field = page.getByRole("textbox", { name: "Code" });
    await field.waitFor();
    // Read once the code field is there, since the mail goes out on the step before. The last mail
    // is the newest.
    const code = server.mails.at(-1)!.text;
    await page.reload(); // as a phone does with a tab whose person reads their mail
    // Surely wrong whatever the code is: "000000" is typed unless that is the code, and then
    // "111111" is. That the field can be filled at all shows that the reload kept this step.
    await field.fill(code === "000000" ? "111111" : "000000");
    await expect(page.getByRole("alert")).toHaveText("Invalid code");
    // Typed without naming a field, so it works only if the focus is in the code field after the
    // refusal.
    await page.keyboard.type(code);
    await composer.waitFor();
    // The chat was opened by its address, and still the way back has to lead to the list.
    await page.getByRole("button", { name: "Back" }).click();
    await expect(page.getByRole("button", { name: /^Ada/ })).toBeVisible();
  });
}

test("who signs in after somebody else's session has ended begins at home", async ({
  page,
  server,
}) => {
  await signUp(page, server);
  await page.goto("/vault");
  await page.getByRole("button", { name: "Add credential" }).waitFor();
  const token = await page.evaluate(() => localStorage.getItem("secure.velmorix.session_token"));
  const headers = { authorization: `Bearer ${token}` };
  // Signed out past the app, which therefore still holds its token and learns of the end on the
  // reload.
  await page.request.post("/api/auth/sign-out", { headers, data: {} });
  await page.reload();
  await signInByCode(page, server, "sam@example.com");
  // Waits until the sign-in is left, so that the check below looks at where the person was led.
  await page.waitForURL((url) => url.pathname !== "/sign-in");
  // Home and not "/vault": the address was left by Ada, and Sam is somebody else.
  await expect(page).toHaveURL(server.url + "/");
});

test.describe("at a managed deployment", () => {
  test.use({ managed: true });

  for (const wayOut of ["Continue", "Back"]) {
    test(`a link leads somebody new past the survey to its screen, by ${wayOut}`, async ({
      page,
      server,
    }) => {
      // Back is there before the survey itself has loaded.
      if (wayOut === "Back") await holdRequests(page, "**/signup-survey-screen*");
      await page.goto("/add-integration?kind=github");
      await signInByCode(page, server);
      await page.getByRole("heading", { name: "Welcome to Velmorix" }).waitFor();
      await page.getByRole("button", { name: wayOut }).click();
      await expect(page.getByRole("textbox", { name: "Plugin GitHub URL" })).toBeVisible();
      // One step back from the linked screen has to reach the chats and not the survey again.
      await page.goBack();
      await expect(page.getByRole("button", { name: /^Milo/ })).toBeVisible();
    });
  }

  test("who chooses a chat beside the survey stays in it, whatever link they came by", async ({
    page,
    server,
  }) => {
    // Wide enough for the chat list to stand beside the survey, so that a chat can be chosen
    // without leaving it by a button.
    await page.setViewportSize({ width: 1400, height: 900 });
    await page.goto("/add-integration?kind=github");
    await signInByCode(page, server);
    await page.getByRole("heading", { name: "Welcome to Velmorix" }).waitFor();
    await page.getByRole("button", { name: /^Milo/ }).click();
    await sendFirst(page, "hi");
    // The answer takes a while to come, so a late jump to the linked screen would take the chat
    // from view and fail here.
    await expect(page.getByRole("article", { name: /^Milo Hi! Write/ })).toBeVisible();
  });
});

test("a browser that blocks site data runs the app for as long as the page stays", async ({
  page,
  server,
}) => {
  // Runs before the page's own scripts at each load, so the app finds no moment at which storage
  // works.
  await page.addInitScript(() => {
    // oxlint-disable-next-line unicorn/consistent-function-scoping -- it runs in the page
    const refuse = () => {
      throw new DOMException("Access is denied for this document.", "SecurityError");
    };
    // A getter that throws makes the mere reading of `localStorage` fail, before any method on it
    // is called.
    Object.defineProperty(window, "localStorage", { get: refuse });
    indexedDB.open = refuse;
    // Throws at the call instead of returning a rejected promise, so a `catch` on the promise
    // would not be enough.
    navigator.locks.request = refuse;
  });
  await signUpByHand(page, server);
  await page.getByRole("button", { name: "Ada" }).click();
  await sendFirst(page, "hi");
  await expect(page.getByRole("article", { name: /^Ada Hi! Write/ })).toBeVisible();
});

test("another server has to be one, and to answer", async ({ page, server }) => {
  await page.goto("/");
  await page.getByRole("button", { name: "Use a custom server" }).click();
  const address = page.getByRole("textbox", { name: "Server" });
  // The first is no address at all; the second is well formed, but nothing answers there. Each has
  // a text of its own, so the alert of the first cannot pass for that of the second.
  for (const [typed, error] of [
    ["my server", "That doesn’t look like a URL"],
    ["http://127.0.0.1:9", "Could not reach that server"],
  ] as const) {
    await address.fill(typed);
    await address.press("Enter");
    await expect(page.getByRole("alert")).toHaveText(error);
  }
  // The same service under another name.
  const { host } = new URL(server.url.replace("127.0.0.1", "localhost"));
  await address.fill(`http://${host}`);
  await page.getByRole("button", { name: "Save" }).click();
  const custom = page.getByRole("button", { name: `Custom server ${host}` });
  await expect(custom).toBeVisible();
  // A browser fills in the password that it keeps for the page's own server.
  await page.getByRole("button", { name: "Sign in" }).click();
  const password = page.getByLabel("Password", { exact: true });
  await expect(password).toHaveAttribute("autocomplete", "new-password");
  await custom.click();
  await page.getByRole("button", { name: "Use default server" }).click();
  await expect(page.getByRole("button", { name: "Use a custom server" })).toBeVisible();
  // The same locator as above, looked up anew now that the default server is back.
  await expect(password).toHaveAttribute("autocomplete", "current-password");
});

for (const scheme of ["https", "http"]) {
  test(`over ${scheme} only one tab runs the app, and another can take over`, async ({
    context,
    page,
    server,
  }) => {
    // Nothing else here depends on it: a page of this machine counts as secure.
    if (scheme === "http") await context.addInitScript("delete Navigator.prototype.locks");
    await signUpByHand(page, server);
    const second = await context.newPage();
    const elsewhere = { name: "Velmorix is open in another tab" };
    const withToken: string[] = [];
    // Listens before the first load, so that a request made at the very start is caught too.
    second.on("request", (request) => {
      if (request.headers()["authorization"]) withToken.push(request.url());
    });
    await second.goto("/");
    await expect(second.getByRole("heading", elsewhere)).toBeVisible();
    await second.waitForLoadState("networkidle");
    // The token may be another server's by now, which the tab that runs the app has moved to.
    expect(withToken).toEqual([]);

    // The second click arrives while the first may still be at work, and must not upset the
    // takeover.
    await second.getByRole("button", { name: "Use here" }).dblclick({ delay: 50 });
    await expect(second.getByRole("button", { name: /^Milo/ })).toBeVisible();
    await expect(page.getByRole("heading", elsewhere)).toBeVisible();

    // Both start afresh at the same time and either may win, so from here the tabs are counted:
    // one waits and one runs.
    await Promise.all([page.reload(), second.reload()]);
    const waiting = [page, second].map((tab) => tab.getByRole("heading", elsewhere));
    await expect.poll(async () => countVisible(waiting)).toBe(1);
    const running = [page, second].map((tab) => tab.getByRole("button", { name: /^Milo/ }));
    await expect.poll(async () => countVisible(running)).toBe(1);
  });

  test(`over ${scheme} one tab gets the app when two ask for it at once`, async ({
    context,
    page,
    server,
  }) => {
    if (scheme === "http") await context.addInitScript("delete Navigator.prototype.locks");
    await signUpByHand(page, server);
    const others = [await context.newPage(), await context.newPage()];
    const buttons = others.map((tab) => tab.getByRole("button", { name: "Use here" }));
    await Promise.all(others.map((tab) => tab.goto("/")));
    // Both tabs have to be ready before either is clicked, or the two requests would not meet.
    await Promise.all(buttons.map((button) => button.waitFor()));
    // A lock goes from one to the other, and whoever loses it has to load again.
    const isLost =
      scheme === "https" && Promise.race(others.map((tab) => tab.waitForEvent("load")));
    // `dispatchEvent` skips the checks that a real click waits for, so the two go out as close
    // together as possible.
    await Promise.all(buttons.map((button) => button.dispatchEvent("click")));
    await page.getByRole("button", { name: "Use here" }).waitFor();
    // The wait for a load began before the clicks, so a quick one is not missed. Over http this is
    // plain `false` and passes at once.
    await isLost;
    const running = others.map((tab) => tab.getByRole("button", { name: /^Milo/ }));
    // First each of the two tabs has to settle on either the button or the chats, which makes 2 in
    // all; then just one of them may show the chats. Checking the 1 alone could pass while the
    // other tab is still loading.
    await expect.poll(async () => countVisible([...buttons, ...running])).toBe(2);
    await expect.poll(async () => countVisible(running)).toBe(1);
  });
}

test("over http a tab that is busy while another opens keeps the app", async ({
  context,
  page,
  server,
}) => {
  await context.addInitScript("delete Navigator.prototype.locks");
  await signUpByHand(page, server);
  const second = await context.newPage();
  const elsewhere = second.getByRole("heading", { name: "Velmorix is open in another tab" });
  // Each time for longer than the other tab waits for an answer.
  const work = await page.evaluate(() =>
    Number(
      setInterval(() => {
        // Spins without giving up the thread, so messages from the other tab go unanswered for a
        // second at a time. With no delay set, the next round follows almost at once.
        const end = Date.now() + 1000;
        while (Date.now() < end);
      }),
    ),
  );
  await second.goto("/");
  // Silence alone must not count as proof that no other tab runs the app.
  await expect(elsewhere).toBeVisible();
  // The timer's number came back from the page, since the handle has to be used in a later call
  // there.
  await page.evaluate((timer) => clearInterval(timer), work);
  await expect(page.getByRole("button", { name: /^Milo/ })).toBeVisible();
});

/**
 * `isVisible` answers at once and does not wait, so callers poll this until the count is right.
 * Two tabs of which one shows its element give 1.
 */
const countVisible = async (found: Locator[]) =>
  (await Promise.all(found.map((each) => each.isVisible()))).filter(Boolean).length;

test("a forgotten password is set anew on the page that the mail names", async ({
  page,
  server,
}) => {
  const email = "ada@example.com";
  // The account is made by a direct request, so the app itself has not gone through a sign-up.
  await page.request.post("/api/auth/sign-up/email", { data: { email, password: "forgotten" } });
  await page.request.post("/api/auth/request-password-reset", { data: { email } });
  // The mail's text is used as the address just as it is, so it must hold nothing but the link.
  await page.goto(server.mails.at(-1)!.text);
  await page.getByLabel("New password").fill("battery staple");
  await page.getByRole("button", { name: "Save" }).click();
  await expect(page.getByRole("status")).toHaveText("Your password is set.");
  await page.getByRole("link", { name: "Sign in" }).click();
  await page.getByRole("textbox", { name: "Email" }).fill(email);
  // Signing in with the new password shows that it was really stored, beyond the message on the
  // page before.
  await page.getByLabel("Password", { exact: true }).fill("battery staple");
  await page.getByRole("button", { name: "Sign in", exact: true }).click();
  await expect(page.getByRole("button", { name: /^Milo/ })).toBeVisible();
});
