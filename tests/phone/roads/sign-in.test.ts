import { expect, test } from "vitest";
import { passkeyDomain } from "#service/sign-in/auth-external.ts";
import { signedOut, signInByCode, testServer } from "../app.ts";
import { keyStore } from "../fakes/key-store.ts";
import { network } from "../fakes/network.ts";
import { passkeys } from "../fakes/passkeys.ts";
import { newStorage, switchOn } from "../phone.ts";
import { isNamed, pressedBy } from "../screen.ts";

test("the server screen has its title, Cancel and Save", async () => {
  const { phone } = await signedOut();
  const other = await testServer();
  await phone.press(/^Custom server/);
  await phone.find(({ props }) => props["title"] === "Server");
  await phone.press("Cancel");

  await phone.press(/^Custom server/);
  await phone.type("Server", "http://example.com");
  await phone.press("Save");
  await phone.sees("Public servers need https://");
  await phone.type("Server", other.url);
  await phone.press("Save");
  await signInByCode(phone, other);
  await phone.sees(/^Ada/);
  expect(keyStore.of(phone)["velmorix.api_base"]).toBe(other.url);
});

test("who reads the mail with the code comes back to its field, though the app was ended", async () => {
  const { phone, server } = await signedOut();
  await phone.type("Name", "Ada");
  await phone.type("Email", "ada@example.com");
  await phone.press("Continue");
  await phone.sees("Check your email");
  const again = switchOn(phone.kill());
  await again.type("Code", server.mails[0]!);
  await again.sees(/^Ada/);
  expect(JSON.stringify(keyStore.of(again))).not.toContain("ada@example.com");
});

/** The local service, as a deployment on the internet that offers passkeys. */
async function passkeyServer() {
  const server = await testServer();
  const address = `https://${passkeyDomain}`;
  async function internet(url: string, init: RequestInit) {
    const reply = await fetch(url.replace(address, server.url), init);
    if (!url.endsWith("/capabilities")) return reply;
    const offer = { nativePasskeys: { ios: false, android: true }, passkeyRpId: passkeyDomain };
    return Response.json({ ...(await reply.json()), ...offer });
  }
  return { server, internet, secrets: () => ({ "velmorix.api_base": address }) };
}

test("a passkey is added after signing up, and signs in later", async () => {
  const { server, internet, secrets } = await passkeyServer();
  const environment = { PASSKEY_RP_IDS: `other.example, ${passkeyDomain}` };
  const first = switchOn({ internet, environment, storage: newStorage(secrets()) });
  await signInByCode(first, server);
  await first.press("Add passkey");
  await first.until("the passkey to arrive", () =>
    network.of(first).answered.some((url) => url.endsWith("/verify-registration")),
  );

  const setup = first.kill();
  const storage = { ...newStorage(secrets()), preferences: setup.storage.preferences };
  const phone = switchOn({ ...setup, storage, link: "tovela://sign-in?mode=in" });
  const person = passkeys.of(phone);
  person.cancels = true;
  await phone.press("Sign in with passkey");
  await phone.until("the system's question", () => person.timesAsked === 1);
  await phone.find(
    (view) => isNamed(view, "Sign in with passkey") && pressedBy([view]) !== undefined,
  );
  expect(phone.names()).not.toContain("Could not continue");
  person.cancels = false;
  await phone.press("Sign in with passkey");
  await phone.sees(/^Ada/);
});

test("a build without relying-party ids offers no passkey", async () => {
  const { internet, secrets } = await passkeyServer();
  const storage = newStorage(secrets());
  const phone = switchOn({ internet, storage, link: "tovela://sign-in?mode=in" });
  await phone.sees("Email");
  expect(phone.names()).not.toContain("Sign in with passkey");
});
