import { test } from "vitest";
import { inChat, send, signedIn, signedOut } from "../app.ts";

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
