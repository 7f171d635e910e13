/*
 * Walks through the account page and what is reached from it: profile, approvals, archive, vault,
 * single sign-on, messaging and wallet. Each test signs in on a phone of its own and then acts by
 * the names on the screen. The steps depend on their order, since each press waits for what the
 * step before it brought up. Effects that the screen does not show, such as the clipboard, the
 * session token or opened pages, are read from the fakes. `addLogin` and `passIdentityProvider`
 * are shared steps that expect the phone to be at a certain point already.
 */
import { expect, test } from "vitest";
import { signedIn } from "../app.ts";
import { clipboard } from "../fakes/clipboard.ts";
import { keyStore } from "../fakes/key-store.ts";
import { links } from "../fakes/links.ts";
import { screenCapture } from "../fakes/screen-capture.ts";
import { system } from "../fakes/system.ts";
import type { Phone } from "../phone.ts";

test("the account is looked through, changed and left", async () => {
  const { phone } = await signedIn();
  await phone.press("Account");
  await phone.sees(/\d+ runs, [\d,]+ tokens/);
  await phone.sees("Embedded");
  await phone.press("Edit name");
  await phone.type("Name", "Ada Lovelace");
  await phone.press("Save");
  await phone.sees("Ada Lovelace");
  await phone.press("Approvals");
  await phone.press("Never ask");
  await phone.sees("Never ask");
  await phone.press("Scheduled tasks");

  await phone.press("AI data sharing");
  await phone.press("Allow Example Memory on mobile");
  await phone.press("Allow");
  await phone.back();

  await phone.press("Archived");
  await phone.longPress("Vera");
  await phone.press("Restore");
  // The row's going is the proof that the restore went through, since this list holds the archived
  // bots.
  await phone.seesNo("Vera");
  await phone.back();

  await phone.press("Delete account");
  await phone.sees("Delete your account?");
  await phone.press("Cancel");
  await phone.press("Sign out");
  await phone.sees("Email");
});

test("the system's buttons follow the app's colours, and its titles end growing with the rest", async () => {
  const { phone } = await signedIn({ fontScale: 2 });
  await phone.press("Account");
  // Android draws this title itself, so its size can be read only from the properties handed to
  // the header. At a font scale of 2, a size of 13 comes out as 26.
  const header = await phone.find(({ name }) => name === "RNSScreenStackHeaderConfig");
  expect(header.props["titleFontSize"]).toBe(13); // Android doubles it
  await phone.press("Appearance, Dark");
  await phone.until("light buttons", () => system.of(phone).buttons === "light");
});

test("a newcomer to a managed deployment gets past its survey", async () => {
  const { phone } = await signedIn({ server: { managed: true } });
  await phone.press("Account");
  // `seesNo` is content at once if the name is not there yet. Waiting for the address first makes
  // sure that the account page has come up before "Usage" is looked for.
  await phone.sees("ada@example.com");
  await phone.seesNo("Usage");
});

/**
 * Starts on the account page and ends in the vault. The wait for "Cancel" to go keeps the caller
 * from pressing anything while the form is still open.
 */
async function addLogin(phone: Phone) {
  await phone.press("Vault");
  await phone.press("Add credential");
  await phone.type("Name", "Library");
  await phone.press("Type");
  await phone.press("Website login");
  await phone.type("Site", "https://example.com");
  await phone.type("Username", "ada");
  await phone.type("Password", "s3cret");
  await phone.press("Save");
  await phone.seesNo("Cancel");
}

test("less motion is asked of the system while a sheet is open", async () => {
  const { phone } = await signedIn();
  await phone.press("Account");
  await phone.press("Vault");
  await phone.press("Add credential");
  const moves = (how: string) => phone.find(({ props }) => props["animationType"] === how);
  await moves("slide");
  // The sheet stays open across this event, so the change from "slide" to "fade" must reach a view
  // that is already there, not just the next one to open.
  phone.device.emit("reduceMotionDidChange", true);
  await moves("fade");
});

test("a login is kept in the vault, and is shown only to whoever is looking at the vault", async () => {
  const { phone, server } = await signedIn({ fontScale: 2 });
  await phone.press("Account");
  await addLogin(phone);
  await phone.press("library");
  await phone.press("Show");
  await phone.press("Email me a code");
  // This is the second mail the server has sent. Until it exists the lookup gives undefined, which
  // keeps `until` waiting.
  await phone.type("Code", await phone.until("a mail", () => server.mails[1]));
  await phone.press("Continue");
  await phone.sees("s3cret");
  await phone.press("Copy");
  await phone.press("Copy Password");
  await phone.until("the copy", () => clipboard.of(phone).text === "s3cret");
  expect(clipboard.of(phone).isSensitive).toBe(true);

  // No code is asked for this time: the proof given above still holds, so "Show" leads straight to
  // the password.
  await phone.press("library");
  await phone.press("Show");
  await phone.sees("s3cret");
  expect(screenCapture.of(phone).isAllowed).toBe(false);
  system.of(phone).moveTo("background");
  // Checked while the app is still in the background, so it is leaving that hides the password,
  // not coming back.
  await phone.seesNo("s3cret");
  system.of(phone).moveTo("active");
  await phone.until("captures to be allowed again", () => screenCapture.of(phone).isAllowed);

  await phone.press("library");
  await phone.press("Show");
  await phone.sees("s3cret");
  // The link leads away while the password is on the screen. Coming back to the vault must not
  // bring it up again.
  await phone.open("/wallet");
  await phone.sees("Connect Example Wallet");
  await phone.back();
  await phone.sees("Add credential");
  // `names` is a snapshot and does not wait, hence the wait for "Add credential" before it. It
  // looks for an entry that equals the password.
  expect(phone.names()).not.toContain("s3cret");
  // `kill` returns copies of what outlives the app. The secrets and all files are joined into one
  // string, so the password would be found even inside a longer text.
  const { secrets, files } = phone.kill().storage;
  expect([JSON.stringify(secrets), ...files.values()].join()).not.toContain("s3cret");
});

/** Plays the browser: visits the page that the app has opened, and follows it back to the app. */
async function passIdentityProvider(phone: Phone) {
  // `pop` takes the page off the list, so a later call in the same test waits for a new page
  // instead of visiting the old one again.
  const { opened, receive } = links.of(phone);
  const page = await phone.until("the provider's page", () => opened.pop());
  system.of(phone).moveTo("background");
  // The redirect leads back into the app, so it is not followed here. Its address is read from the
  // header and handed over as a link.
  const reply = await fetch(page, { redirect: "manual" });
  receive(reply.headers.get("location") ?? "");
  system.of(phone).moveTo("active");
}

// Runs once in a narrow window and once in a wide one, both 844 high.
test.each([390, 1200])(
  "single sign-on is linked, and proves who one is: %d wide",
  async (width) => {
    const { phone } = await signedIn({ server: { sso: true }, window: { width, height: 844 } });
    // A function, because the token has to be read afresh for the comparison after the second
    // sign-in.
    const token = () => keyStore.of(phone)["velmorix.session_token"];
    const firstToken = token();
    await phone.press("Account");
    await phone.press("Link SSO");
    await passIdentityProvider(phone);
    await phone.seesNo("Link SSO");

    await addLogin(phone);
    await phone.press("library");
    await phone.press("Show");
    await phone.press("Sign in again");
    await passIdentityProvider(phone);
    await phone.sees("s3cret");
    expect(token()).not.toBe(firstToken);
    await phone.press("Done");
    await phone.back();

    // Deleting the account asks for a proof of its own, although one was given for the vault a
    // moment ago.
    await phone.press("Delete account");
    await phone.press("Sign in again");
    await passIdentityProvider(phone);
    await phone.press("Delete");
    await phone.sees("Email");
  },
);

test("a chat app and the wallet are linked, and a channel is set up", async () => {
  const { phone } = await signedIn({ fontScale: 2 });
  // Unlike `passIdentityProvider`, this hands over no link. The change to the foreground is all
  // the app gets to notice that the wallet has been connected.
  const returnToApp = () => {
    system.of(phone).moveTo("background");
    system.of(phone).moveTo("active");
  };
  await phone.press("Account");
  await phone.press("Messaging");
  await phone.press("Approve");
  await phone.sees("Revoke");
  await phone.press("Connect a chat app");
  await phone.press("Telegram");
  await phone.sees(/^Send \w+ to @example_bot/);
  await phone.press("#releases");
  await phone.press("Mentions only");
  await phone.type("Build server rollup hours", "3");
  await phone.press("Save");
  await phone.sees("Connect a chat app");
  await phone.back();

  await phone.press("Wallet");
  await phone.press("Connect Example Wallet");
  // Looks at the last page without removing it. No page gives undefined and another page gives
  // false, and both keep `until` waiting.
  await phone.until("the wallet's page", () => links.of(phone).opened.at(-1)?.includes("Wallet"));
  returnToApp();
  await phone.sees("Disconnect");
  await phone.back();
  await phone.press("Messaging");
  await phone.sees("@visitor1, Ada");
});
