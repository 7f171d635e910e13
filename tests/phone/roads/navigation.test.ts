import { expect, test } from "vitest";
import { inChat, send, signedIn, signedOut, signInByCode, testServer } from "../app.ts";
import { newStorage, switchOn } from "../phone.ts";
import { isCompose, isNamed, paths } from "../screen.ts";

test("a chat comes to the top of the stack again, and isn't there twice", async () => {
  const { phone } = await inChat();
  await send(phone, "@Otto knows");
  await phone.sees(/^You said/);
  await phone.press("Otto");
  await phone.sees("Message Otto");
  await send(phone, "@Ada knows");
  await phone.sees(/^You said/);
  await phone.press("Ada");
  await phone.sees("Message Ada");
  await send(phone, "ask");
  await phone.sees(/Which city/);

  await phone.back();
  await phone.sees("Message Otto");
  await phone.back();
  await phone.seesNo(/^Message/);
  await phone.sees(/^Nora/);
});

test("what is being written stays while the phone is unfolded and folded", async () => {
  const { phone } = await signedIn();
  await phone.press(/^Ada/);
  await phone.type(/^Message/, "half a word");
  await phone.resize(900, 1100, 2);
  await phone.sees(/^Nora/); // the inbox beside the chat
  await phone.sees("half a word");
  await phone.resize(390, 844);
  await phone.seesNo(/^Nora/);
  await phone.sees("half a word");
});

test("a sheet cuts nothing off in a window that is wider than itself", async () => {
  const { phone } = await signedIn({ window: { width: 1200, height: 800 } });
  await phone.longPress(/^Nora/);
  await phone.sees("New section");
  const sheet = await phone.find((view) => isCompose(view, "ModalBottomSheetView"));
  const entry = paths(sheet).find(([view]) => isNamed(view, "New section"));
  // Material's `SheetMaxWidth`. The library would take the window's width.
  expect(entry?.some(({ props }) => props["maxWidth"] === 640)).toBe(true);
});

test("a double tap opens a screen once", async () => {
  const { phone } = await signedIn();
  await phone.doublePress("Account");
  await phone.sees("Language");
  await phone.back();
  await phone.seesNo("Language");
  await phone.sees(/^Nora/);
});

test("signed out, a link that starts the app leads to the sign-in", async () => {
  const { phone } = await signedOut({ link: "tovela://thread?botId=b" });
  await phone.sees("Email");
  await phone.open("/account");
  await phone.sees("Email");
});

test("a link opened with a session that has ended leads there after signing in", async () => {
  const server = await testServer();
  const secrets = { "velmorix.api_base": server.url, "velmorix.session_token": "ended" };
  const phone = switchOn({ storage: newStorage(secrets), link: "tovela://language" });
  await signInByCode(phone, server);
  await phone.sees("Nederlands");
  await phone.back();
  await phone.sees(/^Nora/);
});

test("a link opened after a sign-out leads there whoever signs in next", async () => {
  const { phone, server } = await signedIn();
  await phone.open("/account");
  await phone.press("Sign out");
  await phone.sees("Email");
  await phone.open("/language");
  await phone.sees("Email");
  await signInByCode(phone, server, "sam@example.com");
  await phone.sees("Nederlands");
});
