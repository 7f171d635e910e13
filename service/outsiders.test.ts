/*
 * Checks over real HTTP what the server refuses to strangers and to people who are signed in as
 * someone else. Each test starts a server of its own, whose mails land in an array instead of
 * being sent, so that codes and links can be read from there. Where it can, a test also sends the
 * permitted request, to show that the refusal has the reason it is meant to have.
 */
import { get } from "node:http";
import { expect, onTestFinished, test } from "vitest";
import { type ServerOptions, startServer } from "./server.ts";
import { caller, signUp } from "./test-client.ts";

/**
 * Only the text of a mail is kept, in the order of sending. The options are spread last, so a test
 * can replace even the mail function. The post helper gives just the status.
 */
async function start(options: ServerOptions = {}) {
  const mails: string[] = [];
  const { url, close } = await startServer({ mail: (_, __, text) => mails.push(text), ...options });
  onTestFinished(close);
  const post = async (path: string, body: object) =>
    (await fetch(url + path, { method: "POST", body: JSON.stringify(body) })).status;
  return { url, mails, post };
}

const email = "ada@example.com";

// The fourth row begins with a permitted name, so it fails only if the whole host is compared. The
// last has no Origin and is refused for its Host alone.
test.for([
  [{ origin: "tovela://" }, 200],
  [{ origin: "http://localhost:8081" }, 200],
  [{ origin: "https://elsewhere.example" }, 403],
  [{ origin: "http://localhost.elsewhere.example" }, 403],
  [{ origin: "null" }, 403],
  [{ host: "elsewhere.example:3100" }, 403],
] as const)("a request with %o gets %i", async ([headers, status]) => {
  const { url } = await start();
  const answered = new Promise((resolve) => {
    // An unread body would hold the connection open, so resume throws it away. It returns the
    // reply itself, whose status is then read.
    get(`${url}/api/auth/capabilities`, { headers }, (reply) => resolve(reply.resume().statusCode));
  });
  expect(await answered).toBe(status);
});

test.for(["/", "/reset-password"])("no other site gets %s into a frame", async (path) => {
  const { headers } = await fetch((await start()).url + path);
  expect(headers.get("content-security-policy")).toBe("frame-ancestors 'self'");
});

// The same request goes out twice and only the option differs, so the 404 comes from the missing
// option.
test("faults can only be ordered where a test has asked for them", async () => {
  const fault = { procedure: "me", status: 401 };
  expect(await (await start()).post("/dev/fault", fault)).toBe(404);
  expect(await (await start({ faults: true })).post("/dev/fault", fault)).toBe(200);
});

test("no account is made for an address that its own record would refuse", async () => {
  const { post } = await start();
  // The domain has no dot. Both the password and the code route are tried with it.
  const body = { email: "ada@home", password: "correct horse" };
  expect(await post("/api/auth/sign-up/email", body)).toBe(400);
  expect(await post("/api/auth/email-otp/send-verification-otp", body)).toBe(400);
});

test("wrong codes and passwords count together, and a new code doesn't start over", async () => {
  const { url, post } = await start();
  await signUp(url, email);
  await signUp(url, "bob@example.com");
  // Five rounds with a wrong code and a wrong password make ten failures, each still answered as a
  // plain mistake. The next try has the right password and gets 429 all the same. Bob's 200 shows
  // that the count belongs to one address.
  for (let round = 0; round < 5; round++) {
    await post("/api/auth/email-otp/send-verification-otp", { email });
    expect(await post("/api/auth/sign-in/email-otp", { email, otp: "wrong" })).toBe(400);
    expect(await post("/api/auth/sign-in/email", { email, password: "wrong" })).toBe(401);
  }
  const password = "correct horse";
  expect(await post("/api/auth/sign-in/email", { email, password })).toBe(429);
  expect(await post("/api/auth/sign-in/email", { email: "bob@example.com", password })).toBe(200);
});

test("a code that was guessed at too often stays refused until there is a new one", async () => {
  const { url, mails } = await start();
  async function ask(path: string, otp?: string) {
    const body = JSON.stringify({ email, otp });
    const reply = await fetch(`${url}/api/auth/${path}`, { method: "POST", body });
    return (await reply.json()).message;
  }
  await ask("email-otp/send-verification-otp");
  // Three wrong guesses use the code up. From the fourth try on even the right one, mails[0], is
  // turned down.
  for (let guess = 0; guess < 3; guess++) {
    expect(await ask("sign-in/email-otp", "wrong")).toBe("Invalid code");
  }
  for (const code of ["wrong", mails[0]]) {
    expect(await ask("sign-in/email-otp", code)).toBe("Request a new code");
  }
  await ask("email-otp/send-verification-otp");
  // A reply without a message means success. The same code fails right after it, since it works
  // only once.
  expect(await ask("sign-in/email-otp", mails[1])).toBeUndefined();
  expect(await ask("sign-in/email-otp", mails[1])).toBe("Invalid code");
});

test("the reset mail leads to the server's own page, works once and ends the sessions", async () => {
  const { url, mails, post } = await start();
  // This session is opened before the reset, so that the last line can show it has ended.
  const session = caller(url, await signUp(url, email));
  await post("/api/auth/request-password-reset", {
    email,
    redirectTo: "https://elsewhere.example",
  });
  const link = new URL(mails[0]!);
  expect(link.origin).toBe(url);
  expect(await (await fetch(link)).text()).toContain("Set a new password");

  const reset = { token: link.searchParams.get("token"), newPassword: "battery staple" };
  // The guessed token goes first, to show that a failed try doesn't use up the real one.
  expect(await post("/api/auth/reset-password", { ...reset, token: "guessed" })).toBe(400);
  expect(await post("/api/auth/reset-password", reset)).toBe(200);
  expect(await post("/api/auth/reset-password", reset)).toBe(400);
  expect(await post("/api/auth/sign-in/email", { email, password: "battery staple" })).toBe(200);
  expect((await session.post("me", {})).status).toBe(401);
});

test("whoever knows the id of another person's chat can't read it", async () => {
  const { url } = await start();
  const ada = caller(url, await signUp(url, email));
  const bob = caller(url, await signUp(url, "bob@example.com"));
  const [bot] = await ada.call("bots/list");
  const [group] = await ada.call("groups/list");
  for (const chat of [{ botId: bot.id }, { groupId: group.id }]) {
    // Ada's 200 proves that the id is right, so Bob's 404 is about who asks. It doesn't tell him
    // that the chat exists.
    expect((await ada.post("threads/get", chat)).status).toBe(200);
    expect((await bob.post("threads/get", chat)).status).toBe(404);
  }
});

test("a message can't quote or attach what lies in another person's chat", async () => {
  const { url } = await start();
  const ada = caller(url, await signUp(url, email));
  const bob = caller(url, await signUp(url, "bob@example.com"));
  const hers = { botId: (await ada.call("bots/list"))[0].id };
  const his = { botId: (await bob.call("bots/list"))[0].id, text: "hi" };
  const replyToMessageId = (await ada.call("threads/get", hers)).messages.at(-1).id;
  const file = { name: "diary.txt", mimeType: "text/plain", contentBase64: "aGk=" };
  const artifactIds = [(await ada.call("artifacts/create", { ...hers, ...file })).id];

  // Bob writes to his own chat with a valid text, so only the borrowed id can be the reason for
  // each 404.
  expect((await bob.post("threads/send", { ...his, replyToMessageId })).status).toBe(404);
  expect((await bob.post("threads/send", { ...his, artifactIds })).status).toBe(404);

  // The same two ids work for Ada. Her chat had two messages before, so the new one is at index 2.
  await ada.call("threads/send", { ...hers, replyToMessageId, artifactIds });
  const { messages } = await ada.call("threads/get", hers);
  expect(messages[2].replyPreview.text).toBe("A lot. Write help and I'll show you.");
});
