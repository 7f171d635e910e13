/*
 * Follows chats through the moments at which a text could get lost, be sent unasked, or go
 * unheard. Faults set on the server keep messages from being sent, and `phone.kill()` hands what
 * the phone has stored to a new app by way of `switchOn`. Calls made straight to the server stand
 * for what happens on another device. The fakes for the clipboard, files, alerts and system then
 * show what the app did, mostly by polling, since its work goes on after a press returns.
 */
import { setTimeout as sleep } from "node:timers/promises";
import { expect, test } from "vitest";
import { caller, signUp } from "#service/test-client.ts";
import { inChat, send, signedIn, signedOut, signInByCode } from "../app.ts";
import { alerts } from "../fakes/alerts.ts";
import { clipboard } from "../fakes/clipboard.ts";
import { files } from "../fakes/files.ts";
import { network } from "../fakes/network.ts";
import { system } from "../fakes/system.ts";
import { flat, views } from "../fakes/views.ts";
import { switchOn } from "../phone.ts";
import { matches, textOf } from "../screen.ts";

test("a conversation, with a reply of each look", async () => {
  const { phone } = await inChat();
  await phone.longPress(/^Hi! Write/);
  await phone.press("Copy");
  await phone.until("the copy", () => clipboard.of(phone).text.startsWith("Hi! Write"));
  // The reply to one word is awaited before the next word is sent. The failed one comes last,
  // because its "Details" button is pressed below.
  for (const [word, reply] of [
    ["markdown", "Mars"],
    ["image", /sunset\.png/],
    ["peer", /Friday is free/],
    ["fail", "Details"],
  ] as const) {
    await send(phone, word);
    await phone.sees(reply);
  }
  await phone.press("Details");
  await phone.sees("Technical details");
  await phone.back();
  await phone.seesNo("Technical details");
  await phone.back();
  await phone.seesNo(/^Message/);
});

test("without a server, a chat and its unsent message are there after the app was killed", async () => {
  const { phone, server } = await inChat();
  // The new app gets only what was stored, so the greeting has to be in a file before the kill.
  // Seeing it on the screen wouldn't prove that.
  await phone.until("the chat to be saved", () => files.of(phone).hold("to see what I can do"));
  // So many failures that no repeated attempt gets through while the test runs.
  await server.fault({ procedure: "threads/send", status: 503, times: 99 });
  await send(phone, "are you there?");
  await phone.sees(/Not sent/);

  // `isOffline` comes after the spread, so it wins over whatever the killed phone hands on. What
  // shows from here on can only come from storage.
  const again = switchOn({ ...phone.kill(), isOffline: true });
  await again.press(/^Ada/);
  await again.sees(/^Hi! Write/);
  await again.sees("are you there?");
});

test("on a full phone a message waits in its chat until there is room", async () => {
  const { phone } = await inChat();
  files.of(phone).setFull(true);
  await phone.type(/^Message/, "keep me");
  await phone.press("Send");
  await phone.sees(/Free up some space/);
  await phone.press("OK");
  // While nothing can be written, the message still stands in the chat as unsent, and its text can
  // be copied.
  await phone.longPress(/^keep me. Not sent/);
  await phone.press("Copy");
  await phone.until("the copy", () => clipboard.of(phone).text === "keep me");
  files.of(phone).setFull(false);
  // With room again, a press on the message sends it. The bot's echo proves that the text reached
  // the server.
  await phone.press(/^keep me. Not sent/);
  await phone.sees(/^You said: “keep me”/);
});

test("a space that is deleted elsewhere gives back what was being written in it", async () => {
  const { phone, server } = await signedOut();
  // The account is made from outside, so the test holds a session apart from the phone's and can
  // act as a second device.
  const token = await signUp(server.url, "ada@example.com");
  await signInByCode(phone, server);
  await phone.sees(/^Ada/);
  const { call } = caller(server.url, token);
  const { id: spaceId } = await call("spaces/create", { name: "Garden" });
  // The header puts these calls inside the new space, while the plain `call` creates and removes
  // the space itself.
  const inside = caller(server.url, token, { "x-tovela-space-id": spaceId });
  const { id: botId } = await inside.call("bots/create", { name: "Fern" });
  await phone.open(`/thread?botId=${botId}&spaceId=${spaceId}`);
  await send(phone, "ask");
  await phone.press("Allow");
  await phone.type("Answer", "The one with");
  const { messages } = await inside.call("threads/get", { botId });
  // The question is the last message of the thread, and an answer has to name both its run and its
  // message.
  const { runId, id: messageId } = messages.at(-1);
  // The question is answered elsewhere while the phone holds half an answer. The app then offers
  // that draft for copying instead of dropping it.
  await inside.call("threads/answer", { botId, runId, messageId, answer: "Porto" });
  await phone.sees("Answered: Porto");
  await phone.press("Copy");
  await phone.until("the answer", () => clipboard.of(phone).text === "The one with");

  await server.fault({ procedure: "threads/send", status: 503, times: 99 });
  await send(phone, "are you there?");
  await phone.sees(/Not sent/);
  // Two texts are now at stake: the message that failed and a draft that was never sent. They are
  // given back separately, so deleting the first must still leave the second on show.
  await phone.type(/^Message/, "half a thought");
  await call("spaces/remove", { spaceId });
  await phone.sees(/^This chat was deleted.\s+are you there\?/);
  await phone.press("Delete");
  await phone.seesNo(/Not sent/);
  await phone.sees("half a thought");
  await phone.seesNo("Message Fern");
});

test("the text of an unsent message goes from its alert with the session", async () => {
  const { phone, server } = await inChat();
  await server.fault({ procedure: "threads/send", status: 503, times: 99 });
  await send(phone, "a secret");
  await phone.sees(/Not sent/);
  const token = phone.device.setup.storage.secrets["velmorix.session_token"] ?? "";
  const { call } = caller(server.url, token);
  const { current } = await call("spaces/list");
  const { id: botId } = current.bots.find(({ name }: { name: string }) => name === "Ada");
  await call("bots/remove", { botId, deleteMemories: false });
  await phone.sees(/^This chat was deleted.\s+a secret/);
  const headers = { authorization: `Bearer ${token}`, "content-type": "application/json" };
  // Ends the phone's own session on the server, behind the app's back. The app has to notice by
  // itself and take the text off the alert that is already open.
  await fetch(`${server.url}/api/auth/sign-out`, { method: "POST", headers, body: "{}" });
  await phone.seesNo(/a secret/);
  await phone.press("OK");
  await phone.sees("Sign in to Velmorix");
});

test("a question that comes up while the app is away is asked on the return", async () => {
  const { phone, server } = await signedIn();
  await phone.press(/^Ada/);
  // The reply is held back so that it arrives only after the app has gone to the background.
  await server.fault({ procedure: "aiConsent/status", held: true });
  await send(phone, "hi");
  system.of(phone).moveTo("background");
  await server.release();
  await phone.until("what there is to ask", () =>
    network.of(phone).answered.some((url) => url.endsWith("aiConsent/status")),
  );
  // Nothing visible marks the moment at which the app has dealt with the reply, so a short wait
  // gives it time before the return.
  await sleep(300);
  system.of(phone).moveTo("active");
  await phone.press("Allow");
  await phone.sees("Hi! Write help to see what I can do.");
});

test("a question that comes up over the keyboard isn't answered by the next letters", async () => {
  const { phone } = await signedIn();
  await phone.press(/^Ada/);
  // The keyboard covers the lowest 300 points of a screen 844 high, as 544 + 300 = 844.
  const endCoordinates = { screenX: 0, screenY: 544, width: 390, height: 300 };
  phone.device.emit("keyboardDidShow", { endCoordinates, duration: 0, easing: "keyboard" });
  await phone.type(/^Message/, "hi");
  await phone.press("Send");
  // Asks for the alert anew each time. A press that comes too early doesn't count and the question
  // comes up again, so an alert from before can't be reused.
  const question = () => phone.until("the question", alerts.of(phone).shown);
  (await question()).buttons.find(({ name }) => name === "Allow")?.press();
  (await question()).back(); // as a press beside it does
  const { since } = await question();
  // `since` is when this question came up. If that was at 1000 ms, the press below waits until at
  // least 1601, and only then counts as an answer.
  await phone.until("a look at the question", () => Date.now() - since > 600);
  await phone.press("Allow");
  await phone.sees("Hi! Write help to see what I can do.");
});

test("a screen reader reads a chat from top to bottom, and hears each reply once", async () => {
  const { phone } = await inChat({ hasScreenReader: true });
  await send(phone, "choice");
  await phone.sees("Sort my inbox");
  const order = [
    /^Today/,
    "hi",
    /^Hi! Write/,
    "choice",
    "What shall I start with?",
    "Sort my inbox",
  ];
  const places = order.map((name) => phone.names().findIndex((each) => matches(each, name)));
  expect(places).toEqual(places.toSorted((one, other) => one - other));
  // A name that isn't found has the place -1. At the front, as in [-1, 2, 3], that would still be
  // in ascending order, so the check above can't catch it.
  expect(places).not.toContain(-1);
  const { announced } = system.of(phone);
  // The exact comparison below also fails if the first reply was announced twice. A reply with
  // choices is one announcement, with the choices on lines of their own.
  await phone.until("the second reply to be heard", () => announced.length > 1);
  expect(announced).toEqual([
    "Ada: Hi! Write help to see what I can do.",
    expect.stringMatching(/^Ada: What shall I start with\?\nSort my inbox/),
  ]);
});

test("a screen reader is taken to the message that a reply leads to", async () => {
  const { phone } = await inChat({ hasScreenReader: true });
  await phone.longPress("What can you do?");
  await phone.press("Reply");
  await phone.sees("Message Ada, Replying to You");
  await send(phone, "about that");
  await phone.press("You: What can you do?");
  const { commands } = views.of(phone);
  const found = await phone.until("the message", () =>
    commands.find(({ name, args }) => name === "focus" && args[0] === "screen reader"),
  );
  // Views without text add nothing to the list. What remains shows that the focus is on the whole
  // message, its author first, and not on the text alone.
  expect(flat(found.view).flatMap((view) => textOf(view) ?? [])).toEqual([
    "You",
    "What can you do?",
  ]);
});
